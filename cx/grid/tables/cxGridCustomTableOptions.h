#pragma once

#include "cxGridOptions.h"

#include "UsableSize.h"

class TcxCustomGridTableItem;
class TcxCustomGridTableView;

namespace cxGridTableTypes {
Q_NAMESPACE

enum TcxGridTableFilterVisible { fvNever, fvNonEmpty, fvAlways };
Q_ENUM_NS(TcxGridTableFilterVisible)
enum TcxGridDragFocusing { dfNone, dfDragOver, dfDragDrop };
Q_ENUM_NS(TcxGridDragFocusing)
enum TcxGridShowEditButtons { gsebNever, gsebForFocusedRecord, gsebAlways };
Q_ENUM_NS(TcxGridShowEditButtons)
} // namespace cxGridTableTypes
using namespace cxGridTableTypes;

// The settings that all views of records share, in groups. Each kind of view adds its own to them.

// How the user filters, and whether he sees it.
class TcxCustomGridTableFiltering : public TcxCustomGridOptions {
    Q_OBJECT
    Q_PROPERTY(bool CustomizeDialog READ CustomizeDialog WRITE SetCustomizeDialog)
    Q_PROPERTY(int DropDownWidth READ DropDownWidth WRITE SetDropDownWidth)
    Q_PROPERTY(int MaxDropDownCount READ MaxDropDownCount WRITE SetMaxDropDownCount)
    Q_PROPERTY(cxGridTableTypes::TcxGridTableFilterVisible Visible READ Visible WRITE SetVisible)

public:
    void Assign(const TPersistent* source) override;

    bool CustomizeDialog() const { return CustomizeDialog_; }
    void SetCustomizeDialog(bool offered) { Change(CustomizeDialog_, offered); }
    int DropDownWidth() const { return DropDownWidth_; } // 0: as its texts need it
    void SetDropDownWidth(int width) { DropDownWidth_ = UsableSize(width); }
    int MaxDropDownCount() const { return MaxDropDownCount_; } // 0: no limit
    void SetMaxDropDownCount(int count) { MaxDropDownCount_ = std::max(count, 0); }
    int LimitDropDownRows(int count) const {
        return MaxDropDownCount_ == 0 ? count : std::min(count, MaxDropDownCount_);
    }
    // Let the user change the filter in a dialog: the conditions for one item, or all. If the filter is too
    // complex for the former, he gets the latter.
    void CustomizeFilter(TcxCustomGridTableItem& item);
    void CustomizeFilter();
    TcxGridTableFilterVisible Visible() const { return Visible_; } // the filter box
    void SetVisible(TcxGridTableFilterVisible visible) { Change(Visible_, visible, gcSize); }

private:
    bool CustomizeDialog_ = true;
    int DropDownWidth_ = 0;
    int MaxDropDownCount_ = 15;
    TcxGridTableFilterVisible Visible_ = fvNonEmpty;
};

class TcxCustomGridTableOptionsBehavior : public TcxCustomGridOptions {
    Q_OBJECT
    Q_PROPERTY(bool AlwaysShowEditor MEMBER AlwaysShowEditor)
    Q_PROPERTY(int BestFitMaxRecordCount READ BestFitMaxRecordCount WRITE SetBestFitMaxRecordCount)
    Q_PROPERTY(bool CellHints MEMBER CellHints)
    Q_PROPERTY(cxGridTableTypes::TcxGridDragFocusing DragFocusing MEMBER DragFocusing)
    Q_PROPERTY(bool DragHighlighting MEMBER DragHighlighting)
    Q_PROPERTY(bool DragOpening MEMBER DragOpening)
    Q_PROPERTY(bool DragScrolling MEMBER DragScrolling)
    Q_PROPERTY(bool FocusCellOnCycle MEMBER FocusCellOnCycle)
    Q_PROPERTY(bool FocusCellOnTab MEMBER FocusCellOnTab)
    Q_PROPERTY(bool FocusFirstCellOnNewRecord MEMBER FocusFirstCellOnNewRecord)
    Q_PROPERTY(bool GoToNextCellOnEnter MEMBER GoToNextCellOnEnter)
    Q_PROPERTY(bool ImmediateEditor MEMBER ImmediateEditor)
    Q_PROPERTY(bool IncSearch READ IncSearch WRITE SetIncSearch)
    Q_PROPERTY(TcxCustomGridTableItem* IncSearchItem READ IncSearchItem WRITE SetIncSearchItem)
    Q_PROPERTY(bool NavigatorHints MEMBER NavigatorHints)
    Q_PROPERTY(bool PullFocusing MEMBER PullFocusing)

public:
    void Assign(const TPersistent* source) override;

    bool AlwaysShowEditor = false;
    int BestFitMaxRecordCount() const { return BestFitMaxRecordCount_; } // 0: all records
    void SetBestFitMaxRecordCount(int count) { BestFitMaxRecordCount_ = std::max(count, 0); }
    bool CellHints = false;
    TcxGridDragFocusing DragFocusing = dfNone;
    bool DragHighlighting = true;
    bool DragOpening = true;
    bool DragScrolling = true;
    bool FocusCellOnCycle = false;
    bool FocusCellOnTab = false; // else Tab leaves the grid
    bool FocusFirstCellOnNewRecord = false;
    bool GoToNextCellOnEnter = false;
    bool ImmediateEditor = true;
    bool IncSearch() const { return IncSearch_; }
    void SetIncSearch(bool search);
    TcxCustomGridTableItem* IncSearchItem() const; // null: the first one
    void SetIncSearchItem(TcxCustomGridTableItem* item);
    bool NavigatorHints = false;
    bool PullFocusing = false;

private:
    int BestFitMaxRecordCount_ = 0;
    bool IncSearch_ = false;
    QPointer<TComponent> IncSearchItem_;
};

// What the user may do with the items. Columns and rows are published under their own names.
class TcxCustomGridTableOptionsCustomize : public TcxCustomGridOptions {
    Q_OBJECT

public:
    void Assign(const TPersistent* source) override;

    bool ItemGrouping = true;
    bool ItemMoving = true;
    bool ItemSorting = true;
};

// What the user may do with the records.
class TcxCustomGridTableOptionsData : public TcxCustomGridOptions {
    Q_OBJECT
    Q_PROPERTY(bool Appending MEMBER Appending)
    Q_PROPERTY(bool CancelOnExit MEMBER CancelOnExit)
    Q_PROPERTY(bool Deleting READ Deleting WRITE SetDeleting)
    Q_PROPERTY(bool DeletingConfirmation MEMBER DeletingConfirmation)
    Q_PROPERTY(bool Editing READ Editing WRITE SetEditing)
    Q_PROPERTY(bool Inserting READ Inserting WRITE SetInserting)

public:
    void Assign(const TPersistent* source) override;

    bool Appending = false;
    bool CancelOnExit = true;
    bool Deleting() const { return Deleting_; }
    void SetDeleting(bool allowed) { Allow(Deleting_, allowed); }
    bool DeletingConfirmation = true;
    bool Editing() const { return Editing_; }
    void SetEditing(bool allowed);
    bool Inserting() const { return Inserting_; }
    void SetInserting(bool allowed) { Allow(Inserting_, allowed); }

private:
    void Allow(bool& field, bool allowed); // navigators show it

    bool Deleting_ = true;
    bool Editing_ = true;
    bool Inserting_ = true;
};

class TcxCustomGridTableOptionsSelection : public TcxCustomGridOptionsSelection {
    Q_OBJECT
    Q_PROPERTY(bool CellSelect READ CellSelect WRITE SetCellSelect)
    Q_PROPERTY(bool HideFocusRect READ HideFocusRect WRITE SetHideFocusRect)
    Q_PROPERTY(bool HideSelection READ HideSelection WRITE SetHideSelection)
    Q_PROPERTY(bool InvertSelect READ InvertSelect WRITE SetInvertSelect)
    Q_PROPERTY(bool MultiSelect READ MultiSelect WRITE SetMultiSelect)
    Q_PROPERTY(bool UnselectFocusedRecordOnExit MEMBER UnselectFocusedRecordOnExit)

public:
    void Assign(const TPersistent* source) override;

    bool CellSelect() const { return CellSelect_; } // else only whole records get the focus
    void SetCellSelect(bool select);
    bool HideFocusRect() const { return HideFocusRect_; }
    void SetHideFocusRect(bool hide) { Change(HideFocusRect_, hide); }
    bool HideSelection() const { return HideSelection_; } // while the grid hasn't the focus
    void SetHideSelection(bool hide) { Change(HideSelection_, hide); }
    bool InvertSelect() const { return InvertSelect_; } // the whole record but for the focused cell
    void SetInvertSelect(bool invert) { Change(InvertSelect_, invert); }
    bool MultiSelect() const;
    void SetMultiSelect(bool select);
    bool UnselectFocusedRecordOnExit = true;

private:
    bool CellSelect_ = true;
    bool HideFocusRect_ = true;
    bool HideSelection_ = false;
    bool InvertSelect_ = true;
};

class TcxCustomGridTableOptionsView : public TcxCustomGridOptionsView {
    Q_OBJECT
    Q_PROPERTY(bool CellAutoHeight READ CellAutoHeight WRITE SetCellAutoHeight)
    Q_PROPERTY(bool CellEndEllipsis READ CellEndEllipsis WRITE SetCellEndEllipsis)
    Q_PROPERTY(int CellTextMaxLineCount READ CellTextMaxLineCount WRITE SetCellTextMaxLineCount)
    Q_PROPERTY(bool Navigator READ Navigator WRITE SetNavigator)
    Q_PROPERTY(int NavigatorOffset READ NavigatorOffset WRITE SetNavigatorOffset)
    Q_PROPERTY(cxGridTableTypes::TcxGridShowEditButtons ShowEditButtons READ ShowEditButtons WRITE
                   SetShowEditButtons)

public:
    void Assign(const TPersistent* source) override;

    bool CellAutoHeight() const { return CellAutoHeight_; }
    void SetCellAutoHeight(bool autoHeight) { Change(CellAutoHeight_, autoHeight, gcSize); }
    bool CellEndEllipsis() const { return CellEndEllipsis_; }
    void SetCellEndEllipsis(bool ellipsis) { Change(CellEndEllipsis_, ellipsis); }
    int CellTextMaxLineCount() const { return CellTextMaxLineCount_; } // 0: no limit
    void SetCellTextMaxLineCount(int count) { Change(CellTextMaxLineCount_, std::max(count, 0), gcSize); }
    bool ItemCaptionAutoHeight() const { return ItemCaptionAutoHeight_; }
    void SetItemCaptionAutoHeight(bool autoHeight) { Change(ItemCaptionAutoHeight_, autoHeight, gcSize); }
    bool ItemCaptionEndEllipsis() const { return ItemCaptionEndEllipsis_; }
    void SetItemCaptionEndEllipsis(bool ellipsis) { Change(ItemCaptionEndEllipsis_, ellipsis); }
    bool Navigator() const { return Navigator_; }
    void SetNavigator(bool navigator) { Change(Navigator_, navigator, gcSize); }
    int NavigatorOffset() const { return NavigatorOffset_; }
    void SetNavigatorOffset(int offset) { Change(NavigatorOffset_, UsableSize(offset), gcSize); }
    TcxGridShowEditButtons ShowEditButtons() const { return ShowEditButtons_; }
    void SetShowEditButtons(TcxGridShowEditButtons buttons) { Change(ShowEditButtons_, buttons); }

private:
    bool CellAutoHeight_ = false;
    bool CellEndEllipsis_ = false;
    int CellTextMaxLineCount_ = 0;
    bool ItemCaptionAutoHeight_ = false;
    bool ItemCaptionEndEllipsis_ = false;
    bool Navigator_ = false;
    int NavigatorOffset_ = 50;
    TcxGridShowEditButtons ShowEditButtons_ = gsebNever;
};

// `Content` lies behind all cells. Instead of an empty picture the style's is painted.
class TcxCustomGridTableBackgroundBitmaps : public TcxCustomGridBackgroundBitmaps {
    Q_OBJECT
    Q_PROPERTY(TBitmap* Content READ Content WRITE SetContent)

public:
    static constexpr int ContentIndex = 1;

    TBitmap* Content() { return BitmapAtIndex(ContentIndex); }
    void SetContent(const TBitmap* bitmap) { SetBitmapAtIndex(ContentIndex, bitmap); }

protected:
    int StyleIndexForBitmap(int index) const override {
        return index == ContentIndex ? 1 : TcxCustomGridBackgroundBitmaps::StyleIndexForBitmap(index);
    }
};
