#pragma once

#include "Objects.h"

class TcxCustomDataController;
class TcxCustomDataField;

// Finds records by their texts. A search follows what is typed into a column: the next row that begins with
// it gets the focus. A text filter leaves only the rows that begin with a text.
class TcxDataControllerSearch {
public:
    explicit TcxDataControllerSearch(TcxCustomDataController& controller) : Controller_(controller) {}

    bool StartSearch(int itemIndex, const QString& text); // from the focused row on, then from the top
    bool SearchNext(bool forward);
    void StopSearch();

    bool IsActiveSearch() const { return Active_; }
    const QString& TypedText() const { return Text_; }
    int TypedItemIndex() const; // -1: none

    int ApplyTextFilter(int itemIndex, const QString& text); // the first record left, or -1
    bool ChangeTextFilterText(const QString& text);
    void ClearTextFilter();
    bool HasTextFilter() const { return FilterField_ && !FilterText_.isEmpty(); }
    const QString& TextFilterText() const { return FilterText_; }
    bool MatchesTextFilter(int record) const;

    int LocateByText(int startPosition, int itemIndex, const QString& text, bool partialMatch, bool wrap,
                     bool forward) const;

    void FieldRemoved(const TcxCustomDataField* field);

    // While one of these lives, StopSearch does nothing: the change of the focus is the search's own.
    class THold {
    public:
        explicit THold(TcxDataControllerSearch& search);
        ~THold();
        THold(const THold&) = delete;
        THold& operator=(const THold&) = delete;

    private:
        TcxDataControllerSearch& Search_;
        DestroyGuard Gone_;
    };

private:
    bool FindFrom(int first, int last, bool forward, const QString& text);
    void FocusRecord(int record);

    TcxCustomDataController& Controller_;
    const TcxCustomDataField* Field_ = nullptr;
    QString Text_;
    bool Active_ = false;
    bool Held_ = false;
    const TcxCustomDataField* FilterField_ = nullptr;
    QString FilterText_;
};
