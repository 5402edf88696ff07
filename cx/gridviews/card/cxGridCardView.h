#pragma once

#include "cxGridCardController.h"
#include "cxGridCardLayout.h"
#include "cxGridCardViewOptions.h"
#include "cxGridCardViewRow.h"
#include "cxGridCardViewStyles.h"
#include "cxGridCustomTableView.h"

// Each record as a card of lines, like an index of people.
class TcxGridCardView : public TcxCustomGridTableView {
    Q_OBJECT
    Q_PROPERTY(
        TcxGridCardViewBackgroundBitmaps* BackgroundBitmaps READ BackgroundBitmaps WRITE SetBackgroundBitmaps)
    Q_PROPERTY(cxGridCardTypes::TcxGridCardViewLayoutDirection LayoutDirection READ LayoutDirection WRITE
                   SetLayoutDirection)
    Q_PROPERTY(TcxGridCardViewOptionsBehavior* OptionsBehavior READ OptionsBehavior WRITE SetOptionsBehavior)
    Q_PROPERTY(TcxCustomGridTableOptionsData* OptionsData READ OptionsData WRITE SetOptionsData)
    Q_PROPERTY(
        TcxCustomGridTableOptionsSelection* OptionsSelection READ OptionsSelection WRITE SetOptionsSelection)
    Q_PROPERTY(TcxGridCardViewOptionsView* OptionsView READ OptionsView WRITE SetOptionsView)
    Q_PROPERTY(TcxGridCardViewStyles* Styles READ Styles WRITE SetStyles)

public:
    Q_INVOKABLE TcxGridCardView() = default;

    // Its parts
    TcxGridCardViewController& Controller() const override {
        return static_cast<TcxGridCardViewController&>(TcxCustomGridTableView::Controller());
    }
    TcxGridCardViewBackgroundBitmaps* BackgroundBitmaps() const {
        return static_cast<TcxGridCardViewBackgroundBitmaps*>(TcxCustomGridTableView::BackgroundBitmaps());
    }
    void SetBackgroundBitmaps(const TPersistent* source) { BackgroundBitmaps()->Assign(source); }
    TcxGridCardViewOptionsBehavior* OptionsBehavior() const {
        return static_cast<TcxGridCardViewOptionsBehavior*>(TcxCustomGridTableView::OptionsBehavior());
    }
    void SetOptionsBehavior(const TPersistent* source) { OptionsBehavior()->Assign(source); }
    void SetOptionsData(const TPersistent* source) { OptionsData()->Assign(source); }
    void SetOptionsSelection(const TPersistent* source) { OptionsSelection()->Assign(source); }
    TcxGridCardViewOptionsView* OptionsView() const {
        return static_cast<TcxGridCardViewOptionsView*>(TcxCustomGridTableView::OptionsView());
    }
    void SetOptionsView(const TPersistent* source) { OptionsView()->Assign(source); }
    TcxGridCardViewStyles* Styles() const {
        return static_cast<TcxGridCardViewStyles*>(TcxCustomGridTableView::Styles());
    }

    // Cards flow down columns that follow each other to the right; or along rows, one below the other.
    TcxGridCardViewLayoutDirection LayoutDirection() const { return LayoutDirection_; }
    void SetLayoutDirection(TcxGridCardViewLayoutDirection direction);

    ClassOf<TcxCustomGridTableItem> ItemClass() const override {
        return ClassOf<TcxCustomGridTableItem>::Of<TcxGridCardViewRow>();
    }
    TcxGridCardViewRow* CreateRow() { return static_cast<TcxGridCardViewRow*>(CreateItem()); }

    bool RecordsShowDetails() const override { return false; }
    int RowsFittingUpTo(int rowIndex) override;
    TcxGridDetailsSize MeasureIn(TSize room) override;
    void DescribeScrollBar(TScrollBarKind kind) override;
    void HandleScroll(TScrollBarKind kind, TScrollCode code, int& position) override;

    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;

protected:
    void CopyFromView(const TcxCustomGridView& source) override;
    std::unique_ptr<TcxCustomGridTableController> MakeController() override;
    Owned<TcxCustomGridBackgroundBitmaps> MakeBackgroundBitmaps() override;
    Owned<TcxCustomGridOptionsView> MakeOptionsView() override;
    Owned<TcxCustomGridTableOptionsBehavior> MakeOptionsBehavior() override;
    Owned<TcxCustomGridViewStyles> MakeStyles() override;

    std::shared_ptr<const TcxGridLayout> MakeLayout(const TRect& room) override;
    void PaintOn(TcxCanvas& canvas) override;

private:
    TcxGridCardViewLayoutDirection LayoutDirection_ = ldHorizontal;
};
