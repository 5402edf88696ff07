#pragma once

#include "Components.h"
#include "RowChanges.h"

#include <QVarLengthArray>

class TDataSet;
class TDataLink;
class TField;

using TDataLinks = QVarLengthArray<TDataLink*, 8>; // no heap allocation at each step of the cursor

// Joins controls to a dataset, which can be exchanged here for all of them.
class TDataSource : public TComponent {
    Q_OBJECT

public:
    Q_INVOKABLE TDataSource() = default;

    TDataSet* DataSet() const { return DataSet_; }
    void SetDataSet(TDataSet* dataSet); // what is edited is saved first

protected:
    void Destroy() override;

private:
    friend class TDataLink;
    friend class TDataSet;

    bool SaveEdited(TDataSet* dataSet); // false when a handler freed the source

    TDataSet* DataSet_ = nullptr;
    TDataLinks Links_;
};

// Tells a control what happens in a dataset, and keeps the control's window of rows around the cursor.
class TDataLink {
public:
    TDataLink() = default;
    virtual ~TDataLink();
    TDataLink(const TDataLink&) = delete;
    TDataLink& operator=(const TDataLink&) = delete;

    bool VisualControl = false; // hears nothing while the dataset's controls are disabled
    int Margin = 0; // rows that the window keeps before and behind the cursor, where there are any

    TDataSource* DataSource() const { return Source_; }
    void SetDataSource(TDataSource* source);
    TDataSet* DataSet() const { return Source_ ? Source_->DataSet() : nullptr; }
    bool Active() const;
    bool Edit(); // whether the record can be written now

    int BufferCount() const { return BufferCount_; } // rows that the window can hold
    void SetBufferCount(int count);
    int RecordCount() const;            // rows that it holds
    std::vector<qint64> RowIds() const; // of all in the window
    int RowsBefore() const { return Top_; }
    int RowsBehind() const;
    int ActiveRecord() const;
    void SetActiveRecord(int row); // the fields read this row until it is set back
    void PlaceCursorAt(int row);   // shifts the window, as far as there are rows

    // The rows that have changed since the last TakeChanges, also while controls were disabled.
    const TRowChanges& Changes() const { return Changes_; }
    TRowChanges TakeChanges() { return std::exchange(Changes_, {}); }

    virtual void ActiveChanged() {}
    virtual void DataSetChanged() {} // one record was added, deleted, moved or written
    virtual void DataSetScrolled(int distance) { Q_UNUSED(distance) } // by which the window moved
    virtual void EditingChanged() {}
    virtual void LayoutChanged() { DataSetChanged(); } // any rows may have changed
    virtual void LooksChanged(); // unchanged rows look different; by default, ignored during an edit
    // Comes before LooksChanged, and also while controls are disabled.
    virtual void NoteLooks(const TRowChanges& ofRows) { Changes_.Add(ofRows); }
    virtual void RecordChanged(TField* field) { Q_UNUSED(field) } // null: several fields
    // Post has given the record another id. Comes also while controls are disabled, so it may only be noted.
    virtual void RecordRenumbered(qint64 old, qint64 now) {
        Q_UNUSED(old)
        Q_UNUSED(now)
    }
    virtual void UpdateData() {} // the last moment to write what is still in an editor
    virtual void FocusControl(TField*& field) { Q_UNUSED(field) } // sets field to null when done

protected:
    void DoubtAllRows() { Changes_.AddAll(); } // when it isn't known which have changed

private:
    friend class TDataSet;
    friend class TDataSource;

    enum TNews {
        Scrolled = 1,                         // the cursor was moved
        Changed = 2,                          // one record was written, added or deleted
        Looks = 4,                            // unchanged rows look different
        AnyRows = Scrolled | Changed | Looks, // together: any rows may have changed
        Written = 8,                          // the edited record has other values
        Anew = 16,                            // another dataset, or other fields in it
    };
    enum TStage { Closed = -1, Browsing }; // during an edit: its EditNumber_

    int Stage() const;
    int TopAround(int cursor) const;
    void FollowCursor();
    void HearAnew();
    void HearNext();

    TDataSource* Source_ = nullptr;
    int BufferCount_ = 1;
    int Top_ = 0;
    int HeardTop_ = 0;   // Top_ when the link was last told of its rows
    int Stage_ = Closed; // the dataset's Stage(), as the link was last told
    int Unheard_ = 0;    // TNews that the link wasn't told yet
    TRowChanges Changes_;
};

// Calls tell for each link, also after one has raised. Handlers may free links, sources and the teller.
void TellLinks(const TPersistent* teller, const std::function<TDataLinks()>& links,
               const std::function<void(TDataLink&)>& tell);
