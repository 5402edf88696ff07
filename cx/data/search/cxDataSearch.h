#pragma once

#include <QString>

class TcxCustomDataController;
class TcxCustomDataField;

// Typing a text into a column focuses the next row that begins with it.
class TcxDataControllerSearch {
public:
    explicit TcxDataControllerSearch(TcxCustomDataController& controller) : Controller_(controller) {}

    bool StartSearch(int itemIndex, const QString& text); // from the focused row on, then from the top
    bool SearchNext(bool forward);
    void StopSearch();

    bool IsActiveSearch() const { return Active_; }
    const QString& TypedText() const { return Text_; }
    int TypedItemIndex() const; // -1: none

    void FieldRemoved(const TcxCustomDataField* field);

    // While one of these lives, StopSearch does nothing: the change of the focus is the search's own.
    class THold {
    public:
        explicit THold(TcxDataControllerSearch& search) : Search_(search) { Search_.Held_ = true; }
        ~THold() { Search_.Held_ = false; }
        THold(const THold&) = delete;
        THold& operator=(const THold&) = delete;

    private:
        TcxDataControllerSearch& Search_;
    };

private:
    TcxCustomDataController& Controller_;
    TcxCustomDataField* Field_ = nullptr;
    QString Text_;
    bool Active_ = false;
    bool Held_ = false;
};
