#pragma once

#include "BorderedControls.h"
#include "StringLists.h"

#include <climits>
#include <optional>

namespace ListBoxes {
Q_NAMESPACE

// Virtual lists keep no items: their count is set, and events bring the rest.
enum TListBoxStyle { lbStandard, lbOwnerDrawFixed, lbOwnerDrawVariable, lbVirtual, lbVirtualOwnerDraw };
Q_ENUM_NS(TListBoxStyle)

enum TOwnerDrawFlag { odSelected = 1, odDisabled = 4, odFocused = 16 };
Q_DECLARE_FLAGS(TOwnerDrawState, TOwnerDrawFlag)
Q_FLAG_NS(TOwnerDrawState)
Q_DECLARE_OPERATORS_FOR_FLAGS(TOwnerDrawState)
} // namespace ListBoxes
using namespace ListBoxes;

using TDrawItemEvent = TEvent<QObject*, int, const TRect&, ListBoxes::TOwnerDrawState>;
using TMeasureItemEvent = TEvent<QObject*, int, int&>;
using TListDataEvent = TEvent<QObject*, int, QString&>;
using TListDataObjectEvent = TEvent<QObject*, int, QObject*&>;
using TListDataFindEvent = TEvent<QObject*, const QString&, int&>; // the item that begins so; -1: none

// A list to choose from. Choosing with the mouse or by key is a click.
class TCustomListBox : public TBorderedControl {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    void SetAutoSize(bool) override {} // it scrolls its items

    TStrings* Items() const;
    void SetItems(const TStrings* items) { Items()->Assign(items); }
    int Count() const { return Items()->Count(); }
    void SetCount(int count); // of a virtual list
    void Clear() { Items()->Clear(); }

    int ItemIndex() const { return ItemIndex_; } // -1: none; with MultiSelect the one that keys start from
    virtual void SetItemIndex(int index);        // by code: no click
    bool Selected(int index) const;
    void SetSelected(int index, bool selected);

    int TopIndex() const { return TopIndex_; }
    void SetTopIndex(int index);
    int ItemAtPos(TPoint point, bool existing) const; // -1: outside; below all items: existing ? -1 : Count
    TRect ItemRect(int index) const;
    int HeightOf(int index) const;

    TListBoxStyle Style() const { return Style_; }
    void SetStyle(TListBoxStyle style);
    int ItemHeight() const; // the font's, unless the owner draws
    void SetItemHeight(int height);
    int Columns() const { return Columns_; } // 0: one that scrolls up and down
    void SetColumns(int columns);
    int ScrollWidth() const { return ScrollWidth_; } // of the items, when they can be wider than the list
    void SetScrollWidth(int width);
    bool IntegralHeight() const { return IntegralHeight_; } // no item is cut off at the bottom
    void SetIntegralHeight(bool integralHeight);
    bool MultiSelect() const { return MultiSelect_; }
    void SetMultiSelect(bool multiSelect);
    bool Sorted() const;
    void SetSorted(bool sorted);
    bool ExtendedSelect = true; // Shift and Ctrl select several items; else each click toggles one
    bool AutoComplete = true;   // characters typed in a row find the item that begins with them all

    TDrawItemEvent OnDrawItem;
    TMeasureItemEvent OnMeasureItem;
    TListDataEvent OnData;
    TListDataObjectEvent OnDataObject;
    TListDataFindEvent OnDataFind;

    void Loaded() override;
    bool StoresProperty(const QByteArray& name) const override;

protected:
    // The canvas has the colours of the item. An item whose text LeavesItsRow is drawn for its neighbours,
    // too: clipped to them, and in their colours.
    virtual void DrawItem(int index, const TRect& rect, TOwnerDrawState state);
    virtual bool DrawItemByEvent(int index, const TRect& rect, TOwnerDrawState state); // false: by DrawItem
    virtual void MeasureItem(int index, int& height);

    // What the user does
    void ChooseByKey(int key, TShiftState shift);
    void ChooseByTyping(QChar character);
    void FollowMouse(TPoint point); // selects the item under the mouse
    void ShowItem(int index);       // scrolls as little as needed
    int FindItem(const QString& start, int from) const;

    void ViewChanged() override;
    bool ScrollRows(int rows) override;
    void CreateWnd() override;
    void Paint() override;
    bool CanResize(int& width, int& height) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void WMLButtonUp(TMessage& message) override;
    void WMKeyDown(TMessage& message) override;
    void WMChar(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMImeRequest(TMessage& message) override { message.Result = 1; } // typing finds items
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;
    void WMSize(TMessage& message) override;
    void WMHScroll(TMessage& message) override;
    void WMVScroll(TMessage& message) override;
    void CMFontChanged(TMessage& message) override;
    void CMBiDiModeChanged(TMessage& message) override;

private:
    friend class TListBoxItems;

    bool IsVirtual() const { return Style_ == lbVirtual || Style_ == lbVirtualOwnerDraw; }
    void ItemInserted(int index);
    void ItemDeleted(int index);
    void ItemsReplaced(); // nothing is selected
    void ItemsChanged();

    // Toggle: for a click or Space, which select or deselect an item; other keys only move to it.
    void Choose(int index, TShiftState shift, bool toggle);
    void PressItem(TShiftState shift);
    void FinishPress();
    void SelectTo(TPoint mouse);

    int IntegralHeightOf(int height) const;
    void FitHeight();
    int RowsInColumn(int extraHeight = 0) const;
    int LastTopIndex() const;
    int BarPlace(int scrollX) const; // and back
    bool FitsWithoutBars();
    int NearestItem(TPoint point) const;
    int KeyTarget(int key) const;
    bool PaintItem(int index, const TRect& rect); // false: a handler has done it
    void PaintRow(int row, const TRect& rect, TOwnerDrawState state);
    void SetColorsOf(TOwnerDrawState state);

    static constexpr int NoTarget = INT_MIN;

    Owned<TStringList> Items_;
    int VirtualCount_ = 0;
    int ItemIndex_ = -1;
    int Anchor_ = 0;             // where a range begins that Shift extends
    std::vector<bool> Selected_; // with MultiSelect
    int TopIndex_ = 0;
    int ScrollX_ = 0;  // away from where the items are read first
    int Pressed_ = -1; // the item under the left button
    TPoint PressPoint_;
    bool Selecting_ = false;                     // the mouse has left that point
    std::optional<TShiftState> PressMarksLater_; // of a press that selects only at its release
    bool KeepsView_ = false;
    QString Typed_;
    quint32 TypedAt_ = 0;

    TListBoxStyle Style_ = lbStandard;
    int ItemHeight_ = 16;
    int Columns_ = 0;
    int ScrollWidth_ = 0;
    bool IntegralHeight_ = false;
    bool MultiSelect_ = false;
};

class TListBox : public TCustomListBox {
    Q_OBJECT
    Q_PROPERTY(bool AutoComplete MEMBER AutoComplete)
    Q_PROPERTY(int Columns READ Columns WRITE SetColumns)
    Q_PROPERTY(bool ExtendedSelect MEMBER ExtendedSelect)
    Q_PROPERTY(bool IntegralHeight READ IntegralHeight WRITE SetIntegralHeight)
    Q_PROPERTY(ListBoxes::TListBoxStyle Style READ Style WRITE SetStyle)
    Q_PROPERTY(int ItemHeight READ ItemHeight WRITE SetItemHeight)
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(bool MultiSelect READ MultiSelect WRITE SetMultiSelect)
    Q_PROPERTY(int ScrollWidth READ ScrollWidth WRITE SetScrollWidth)
    Q_PROPERTY(bool Sorted READ Sorted WRITE SetSorted)
    Q_PROPERTY(TListDataEvent OnData MEMBER OnData)
    Q_PROPERTY(TListDataFindEvent OnDataFind MEMBER OnDataFind)
    Q_PROPERTY(TListDataObjectEvent OnDataObject MEMBER OnDataObject)
    Q_PROPERTY(TDrawItemEvent OnDrawItem MEMBER OnDrawItem)
    Q_PROPERTY(TMeasureItemEvent OnMeasureItem MEMBER OnMeasureItem)

public:
    Q_INVOKABLE TListBox() = default;
};
