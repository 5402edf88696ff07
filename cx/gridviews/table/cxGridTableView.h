#pragma once

#include "cxGridColumn.h"
#include "cxGridCustomTableView.h"
#include "cxGridTableController.h"
#include "cxGridTableOptions.h"

#include "ListItems.h"

using TcxGridColumnEvent = TEvent<TcxGridTableView*, TcxGridColumn*>;
using TcxGridTableCellCustomDrawEvent =
    TEvent<TcxGridTableView*, TcxCanvas&, const TcxCustomGridCellViewInfo&, bool& /*done*/>;

// Records as rows, their fields as columns below headers.
class TcxGridTableView : public TcxCustomGridTableView {
    Q_OBJECT
    Q_PROPERTY(
        TcxGridTableBackgroundBitmaps* BackgroundBitmaps READ BackgroundBitmaps WRITE SetBackgroundBitmaps)
    Q_PROPERTY(TcxGridTableFiltering* Filtering READ Filtering WRITE SetFiltering)
    Q_PROPERTY(TcxGridTableOptionsBehavior* OptionsBehavior READ OptionsBehavior WRITE SetOptionsBehavior)
    Q_PROPERTY(TcxGridTableOptionsCustomize* OptionsCustomize READ OptionsCustomize WRITE SetOptionsCustomize)
    Q_PROPERTY(TcxGridTableOptionsData* OptionsData READ OptionsData WRITE SetOptionsData)
    Q_PROPERTY(TcxGridTableOptionsSelection* OptionsSelection READ OptionsSelection WRITE SetOptionsSelection)
    Q_PROPERTY(TcxGridTableOptionsView* OptionsView READ OptionsView WRITE SetOptionsView)
    Q_PROPERTY(TcxGridPreview* Preview READ Preview WRITE SetPreview)
    Q_PROPERTY(TcxGridColumnEvent OnColumnHeaderClick MEMBER OnColumnHeaderClick)
    Q_PROPERTY(TcxGridColumnEvent OnColumnPosChanged MEMBER OnColumnPosChanged)
    Q_PROPERTY(TcxGridColumnEvent OnColumnSizeChanged MEMBER OnColumnSizeChanged)
    Q_PROPERTY(TcxGridColumnCustomDrawHeaderEvent OnCustomDrawColumnHeader MEMBER OnCustomDrawColumnHeader)
    Q_PROPERTY(TcxGridColumnCustomDrawHeaderEvent OnCustomDrawFooterCell MEMBER OnCustomDrawFooterCell)
    Q_PROPERTY(TcxGridTableCellCustomDrawEvent OnCustomDrawGroupCell MEMBER OnCustomDrawGroupCell)
    Q_PROPERTY(TcxGridTableCellCustomDrawEvent OnCustomDrawIndicatorCell MEMBER OnCustomDrawIndicatorCell)
    Q_PROPERTY(TcxGridTableCellCustomDrawEvent OnCustomDrawPartBackground MEMBER OnCustomDrawPartBackground)
    Q_PROPERTY(TNotifyEvent OnCustomization MEMBER OnCustomization)
    Q_PROPERTY(TNotifyEvent OnFilterControlDialogShow MEMBER OnFilterControlDialogShow)
    Q_PROPERTY(TNotifyEvent OnLeftPosChanged MEMBER OnLeftPosChanged)

public:
    Q_INVOKABLE TcxGridTableView() = default;
    void Create(TComponent* owner) override;

    // Its parts
    TcxGridTableController& Controller() const override {
        return static_cast<TcxGridTableController&>(TcxCustomGridTableView::Controller());
    }
    TcxGridTableViewStyles* Styles() const {
        return static_cast<TcxGridTableViewStyles*>(TcxCustomGridTableView::Styles());
    }
    TcxGridTableBackgroundBitmaps* BackgroundBitmaps() const {
        return static_cast<TcxGridTableBackgroundBitmaps*>(TcxCustomGridTableView::BackgroundBitmaps());
    }
    void SetBackgroundBitmaps(const TPersistent* source) { BackgroundBitmaps()->Assign(source); }
    TcxGridTableFiltering* Filtering() const {
        return static_cast<TcxGridTableFiltering*>(TcxCustomGridTableView::Filtering());
    }
    void SetFiltering(const TPersistent* source) { Filtering()->Assign(source); }
    TcxGridTableOptionsBehavior* OptionsBehavior() const {
        return static_cast<TcxGridTableOptionsBehavior*>(TcxCustomGridTableView::OptionsBehavior());
    }
    void SetOptionsBehavior(const TPersistent* source) { OptionsBehavior()->Assign(source); }
    TcxGridTableOptionsCustomize* OptionsCustomize() const {
        return static_cast<TcxGridTableOptionsCustomize*>(TcxCustomGridTableView::OptionsCustomize());
    }
    void SetOptionsCustomize(const TPersistent* source) { OptionsCustomize()->Assign(source); }
    TcxGridTableOptionsData* OptionsData() const {
        return static_cast<TcxGridTableOptionsData*>(TcxCustomGridTableView::OptionsData());
    }
    void SetOptionsData(const TPersistent* source) { OptionsData()->Assign(source); }
    TcxGridTableOptionsSelection* OptionsSelection() const {
        return static_cast<TcxGridTableOptionsSelection*>(TcxCustomGridTableView::OptionsSelection());
    }
    void SetOptionsSelection(const TPersistent* source) { OptionsSelection()->Assign(source); }
    TcxGridTableOptionsView* OptionsView() const {
        return static_cast<TcxGridTableOptionsView*>(TcxCustomGridTableView::OptionsView());
    }
    void SetOptionsView(const TPersistent* source) { OptionsView()->Assign(source); }
    TcxGridPreview* Preview() const { return Preview_.get(); }
    void SetPreview(const TPersistent* source) { Preview_->Assign(source); }

    // Columns
    ClassOf<TcxCustomGridTableItem> ItemClass() const override;
    TcxGridColumn* CreateColumn() { return static_cast<TcxGridColumn*>(CreateItem()); }
    TcxGridColumn* ColumnAt(int index) const { return static_cast<TcxGridColumn*>(ListItem(Items(), index)); }
    void SizeColumn(TcxGridColumn* column, int width); // as the user does
    // With ColumnAutoWidth: whether the column keeps its width while the others share the rest.
    virtual bool KeepsWidth(const TcxGridColumn& column) const;
    bool Customization() const { return Controller().Customization(); } // its window with hidden columns
    void SetCustomization(bool open) { Controller().SetCustomization(open); }
    void RefreshCustomizationForm();

    bool IsViewFocused() const override; // also while its filter list has the keys
    bool ShowsExpandButtonsForEmptyDetails() const override;
    bool ExpandsMasterRowOnDoubleClick() const override;
    ClassOf<TcxDataSummaryItem> SummaryItemClassRef() const override;
    ClassOf<TcxDataSummaryGroupItemLink> SummaryGroupLinkClassRef() const override;
    void DiscardItem(TcxCustomGridTableItem* item) override;
    void ItemVisibilityChanged(TcxCustomGridTableItem* item, bool visible) override;

    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;

    TcxGridHitTest HitTestAt(TPoint point) override;
    int RowsFittingUpTo(int rowIndex) override;
    bool RecordsHaveEqualHeight() const override;
    int GridModeBufferEstimate() const override;
    bool HasVariableRowHeights() const override;
    virtual int LineCount() const { return 1; } // of the cells of a row
    void DescribeScrollBar(TScrollBarKind kind) override;
    void HandleScroll(TScrollBarKind kind, TScrollCode code, int& position) override;

    TcxGridColumnEvent OnColumnHeaderClick, OnColumnPosChanged, OnColumnSizeChanged;
    TcxGridColumnCustomDrawHeaderEvent OnCustomDrawColumnHeader, OnCustomDrawFooterCell;
    TcxGridTableCellCustomDrawEvent OnCustomDrawGroupCell, OnCustomDrawIndicatorCell,
        OnCustomDrawPartBackground;
    TNotifyEvent OnCustomization; // the customization form opened or closed
    TNotifyEvent OnLeftPosChanged;

protected:
    void CopyFromView(const TcxCustomGridView& source) override;
    std::unique_ptr<TcxCustomGridTableController> MakeController() override;
    Owned<TcxCustomGridBackgroundBitmaps> MakeBackgroundBitmaps() override;
    Owned<TcxCustomGridOptionsSelection> MakeOptionsSelection() override;
    Owned<TcxCustomGridOptionsView> MakeOptionsView() override;
    Owned<TcxCustomGridTableFiltering> MakeFiltering() override;
    Owned<TcxCustomGridTableOptionsBehavior> MakeOptionsBehavior() override;
    Owned<TcxCustomGridTableOptionsCustomize> MakeOptionsCustomize() override;
    Owned<TcxCustomGridTableOptionsData> MakeOptionsData() override;
    Owned<TcxCustomGridViewStyles> MakeStyles() override;

    const TcxGridColumn* SizedColumn() const { return SizedColumn_; } // by the user, at the moment
    // Before and after a column is sized: the widths with which the columns are shown become their own.
    virtual void StoreAutoWidths(const TcxGridColumn& sized);

    void PaintOn(TcxCanvas& canvas) override;
    std::shared_ptr<const TcxGridLayout> MakeLayout(const TRect& room) override;
    bool ScrollPixels(const TcxGridLayout& old) override;

private:
    void ScrollSideways(TScrollCode code, int& position);

    Owned<TcxGridPreview> Preview_;
    QPointer<TcxGridColumn> SizedColumn_;
};
