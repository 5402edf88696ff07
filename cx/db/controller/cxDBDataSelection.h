#pragma once

#include "cxDataSelection.h"

class TcxDBDataController;
class TcxDBDataProvider;

// In grid mode rows are selected that aren't loaded, so the selection knows them by their bookmarks, in the
// order of the dataset.
class TcxDBDataSelection : public TcxDataSelection {
public:
    explicit TcxDBDataSelection(TcxDBDataController& controller);

    const QStringList& Bookmarks() const { return Bookmarks_; }
    int FindBookmark(const QString& bookmark, bool& found) const; // where it is or belongs
    void SelectAllRecords();
    void SelectRange(const QString& bookmark, bool keepOld); // from the anchor
    void DropInvalid();
    void RecordRenumbered(qint64 old, qint64 now); // saving gave the record a new id

    const QString& AnchorBookmark() const { return AnchorBookmark_; }
    void SetAnchorBookmark(const QString& bookmark) { AnchorBookmark_ = bookmark; }

    bool FindRow(int rowIndex, int& position) const override;
    void ResetAnchor() override;

protected:
    void InsertEntry(int position, const TEntry& entry) override;
    void DeleteEntry(int position) override;
    void ClearEntries() override;

private:
    bool GridMode() const;
    TcxDBDataProvider& Provider() const;
    int PlaceOf(const QString& bookmark) const; // in the dataset
    void SelectPlaces(int first, int last, bool keepOld);
    void SyncCount();

    QStringList Bookmarks_;
    QString AnchorBookmark_;
};
