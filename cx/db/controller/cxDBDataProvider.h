#pragma once

#include "DataSets.h"
#include "cxDataProvider.h"

#include <QScopeGuard>

#include <memory>

class TcxDBDataController;
class TcxDBDataProvider;
class TcxDBDataSelection;

// What the controller hears of its dataset.
class TcxDBDataLink : public TDataLink {
public:
    explicit TcxDBDataLink(TcxDBDataProvider& provider) : Provider_(provider) { VisualControl = true; }

    void ActiveChanged() override;
    void DataSetChanged() override;
    void DataSetScrolled(int distance) override;
    void EditingChanged() override;
    void LayoutChanged() override;
    void LooksChanged() override { LayoutChanged(); }
    void RecordChanged(TField* field) override;
    void RecordRenumbered(qint64 old, qint64 now) override;
    void UpdateData() override;
    void FocusControl(TField*& field) override;

private:
    TcxDBDataProvider& Provider_;
};

// The controller's way to its dataset. Several controllers may show one dataset: while one of them moves its
// cursor about, the others keep still and catch up later.
//
//   cxDBDataProvider.cpp      the dataset's state, cursor and values; which of several details it is for
//   cxDBProviderNotices.cpp   what the dataset tells, and how the controller's records follow
//   cxDBProviderEditing.cpp   how records are edited, added and deleted through it
class TcxDBDataProvider : public TcxCustomDataProvider {
public:
    explicit TcxDBDataProvider(TcxDBDataController& controller);
    ~TcxDBDataProvider() override;

    TcxDBDataController& Controller() const;
    TcxDBDataLink& DataLink() { return Link_; }
    const TcxDBDataLink& DataLink() const { return Link_; }
    TDataSet* DataSet() const { return Link_.DataSet(); }
    std::vector<TcxDBDataProvider*> Siblings() const; // of the same dataset, this one included

    bool SmartRefreshActive() const;
    bool IsActivating() const { return Activating_; }
    int CursorRecord() const; // the loaded record at the cursor; -1: none
    bool IsDetailPositioned() const { return DetailPositioned_; }
    void SetDetailPositioned(bool value); // the detail dataset shows this controller's records now
    bool DetailPositionedForThis() const;

    QString BookmarkOfRow(int row) const; // of the rows loaded in grid mode
    bool BookmarkValid(const QString& bookmark) const;
    virtual int CompareBookmarks(const QString& a, const QString& b) const;
    bool GridModeSearch(const QString& text, bool forward, bool fromNext);
    void ResizeGridBuffer();

    bool AcceptsExternalSource() const override { return false; }
    bool GridModeActive() const override;
    bool IsSourceOpen() const override;
    bool FollowsFocus() const override;
    bool CanProvideData() const override;
    bool IsStructureAvailable() const override;
    bool AtSourceStart() const override;
    bool AtSourceEnd() const override;
    void StepFirst() override;
    void StepPrior() override { StepBy(-1); }
    void StepNext() override { StepBy(1); }
    void StepLast() override;
    void StepBy(int distance) override;
    bool NoteCursor();             // whether the cursor was moved since the last call
    bool StepToRecord(int record); // a loaded one; false: its row has gone
    void ScrollBuffer(int distance) override;
    bool HasRecordsBeyond(bool forward) const override;
    void SavePosition() override;
    void RestorePosition() override;
    void DoSilently(const std::function<void()>& act) override;
    int SourceFocusedRecord() const override;
    qint64 RecordId(int record) const override;
    int RecordWithId(qint64 id, int expected) override;
    bool HasRecordWithId(qint64 id) const override;
    bool HasLastingIds() const override;
    void ReadGridModeRecords() override;
    void ReadBesideEdit(const std::function<void()>& read) override;
    std::unique_ptr<TcxValueDefReader> MakeValueReader() override;
    void AfterRecordStored(int record) override;
    TVariant LinkedValue(int record, const TcxCustomDataField& field) const override;
    QString LinkedDisplayText(int record, const TcxCustomDataField& field) const override;
    QString TextWithoutValue(int record, const TField& field) const; // of the dataset's record
    bool SourceHasChildren(int record, int relation) const override;

    void SourceActiveChanged(bool active) override;
    void SourceScrolled(int distance) override;

    bool ModifyAllowed() const override;
    bool DeleteAllowed() const override;
    bool HasEditingRecord() const override;
    bool InsertInProgress() const override;
    bool RecordModified() const override;
    bool EditRecord(int record) override;
    void StartEditing() override;
    void AppendRecord() override;
    void InsertRecord() override;
    void InitNewRecord(int record, const TVariant& groupValues) override;
    void PostEditing() override;
    void CancelEditing() override;
    void FinishEditState() override;
    void DeleteFocused() override;
    void RemoveRecordList(const std::vector<int>& records) override;
    void RemoveSelectedRows() override;
    TVariant ReadEditValue(int record, const TcxCustomDataField& field, TcxEditedForm form) const override;
    bool PutEditValue(int record, const TcxCustomDataField& field, TcxEditedForm form,
                      const TVariant& value) override;
    void PutFieldValue(int record, const TcxCustomDataField& field, const TVariant& value) override;
    std::function<void()> PutForNow(const TcxCustomDataField& field,
                                    const std::function<void()>& put) override;

private:
    friend class TcxDBDataLink;

    TcxDBDataSelection& Selection() const;
    bool AnotherBegins() const; // as Begins_, but in another one of them
    bool IsShownBelowMaster() const;
    bool IsOfOnlyMaster() const;

    void CatchUp();
    void TakeOverChanges();
    template <class TGoes>
    void RemoveRecords(TGoes goes); // `goes` is asked with the id of each record
    void PlaceRecord(int record, int to, qint64 id);
    bool IsReading(int record) const; // whether the fields read this record now
    bool IsOfThis(int place) const;
    int RecordBefore(int place) const;
    void PutRecord(qint64 id);
    bool IsEditingFocused() const;
    void FollowInsert();
    void EndEdit();
    void RememberEditedRecord();
    void ReadRecordAgain(int record);

    template <class TAdd>
    void Add(TAdd add);
    void DeleteRecords(const QStringList& bookmarks);

    bool SearchFrom(const std::function<bool()>& matches, bool forward, bool wraps);
    int GridBufferSize() const;
    void FollowWindow();
    template <class TRead>
    auto ReadRow(int row, TRead read) const;
    template <class TRead>
    auto ReadPlace(int place, TRead read) const; // in the dataset
    template <class TResult>
    TResult ReadLinked(int row, const TcxCustomDataField& field, TResult (TField::*read)() const) const;

    struct TPosition {
        QString Bookmark;
        int Row = 0;
        bool Bof = false, Eof = false;
    };

    TcxDBDataLink Link_{*this};
    TPosition Saved_;
    QString Cursor_; // bookmark that NoteCursor saw last

    bool Activating_ = false;
    bool Begins_ = false; // while the dataset begins an edit or a new record for this controller
    bool DetailPositioned_ = false;
};

// Run `read` while the fields read a row of the window, or any place in the dataset.
template <class TRead>
auto TcxDBDataProvider::ReadRow(int row, TRead read) const {
    auto& link = const_cast<TcxDBDataLink&>(Link_);
    const auto goBack = qScopeGuard([&link, cursor = link.ActiveRecord()] { link.SetActiveRecord(cursor); });
    link.SetActiveRecord(row);
    return read();
}

template <class TRead>
auto TcxDBDataProvider::ReadPlace(int place, TRead read) const {
    return ReadRow(place - Link_.RowsBefore(), read);
}
