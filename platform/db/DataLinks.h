#pragma once

#include "Components.h"
#include "RowChanges.h"

#include <QVarLengthArray>

class TDataSet;
class TDataLink;
class TField;

using TDataLinks = QVarLengthArray<TDataLink*, 8>; // no memory is asked for at each step of the cursor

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

// What one control hears of a dataset, and its window of rows around the cursor.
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

    // What happened to the rows since they were last taken, though the link was silenced or busy then.
    const TRowChanges& Changes() const { return Changes_; }
    TRowChanges TakeChanges() { return std::exchange(Changes_, {}); }

    virtual void ActiveChanged() {}
    virtual void DataSetChanged() {} // a record, which may have come, gone or moved
    virtual void DataSetScrolled(int distance) { Q_UNUSED(distance) } // of the window, not of the cursor
    virtual void EditingChanged() {}
    virtual void LayoutChanged() { DataSetChanged(); } // any rows may be others
    virtual void LooksChanged(); // they are the same; who edits the one at the cursor goes on
    virtual void NoteLooks(const TRowChanges& ofRows) { Changes_.Add(ofRows); } // first, also when silenced
    virtual void RecordChanged(TField* field) { Q_UNUSED(field) }               // null: several
    virtual void RecordRenumbered(qint64 old, qint64 now) { // as it was saved; all hear it, to note it only
        Q_UNUSED(old)
        Q_UNUSED(now)
    }
    virtual void UpdateData() {} // the last moment to write what is still in an editor
    virtual void FocusControl(TField*& field) { Q_UNUSED(field) } // null when done

protected:
    void DoubtAllRows() { Changes_.AddAll(); } // for who knows them by their places

private:
    friend class TDataSet;
    friend class TDataSource;

    enum TNews {
        Scrolled = 1,                         // the cursor was moved
        Changed = 2,                          // one record has other values, came or went
        Looks = 4,                            // the rows are the same, and look different
        AnyRows = Scrolled | Changed | Looks, // together: all rows may be others
        Written = 8,                          // the edited record has other values
        Anew = 16,                            // the dataset is another one, or has other fields
    };
    enum TStage { Closed = -1, Browsing }; // while somebody edits: the number of the edit

    int Stage() const;
    int TopAround(int cursor) const;
    void FollowCursor();
    void HearAnew();
    void HearNext();

    TDataSource* Source_ = nullptr;
    int BufferCount_ = 1;
    int Top_ = 0;
    int HeardTop_ = 0;   // when it last heard of its rows
    int Stage_ = Closed; // of the dataset, as far as it has heard
    int Unheard_ = 0;    // the news that came together while it was silenced, or others heard them first
    TRowChanges Changes_;
};

// Each link hears it, also when one before it raises. A handler can take away links, sources and the teller.
void TellLinks(const TPersistent* teller, const std::function<TDataLinks()>& links,
               const std::function<void(TDataLink&)>& tell);
