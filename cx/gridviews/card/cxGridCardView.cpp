#include "cxGridCardView.h"

#include "Guards.h"
#include "cxGridCardLayoutSettings.h"
#include "cxGridCardPainting.h"
#include "cxGridSite.h"

// Its parts

std::unique_ptr<TcxCustomGridTableController> TcxGridCardView::MakeController() {
    return std::make_unique<TcxGridCardViewController>(*this);
}

Owned<TcxCustomGridBackgroundBitmaps> TcxGridCardView::MakeBackgroundBitmaps() {
    return NewOwned<TcxGridCardViewBackgroundBitmaps>(this);
}

Owned<TcxCustomGridOptionsView> TcxGridCardView::MakeOptionsView() {
    return NewOwned<TcxGridCardViewOptionsView>(this);
}

Owned<TcxCustomGridTableOptionsBehavior> TcxGridCardView::MakeOptionsBehavior() {
    return NewOwned<TcxGridCardViewOptionsBehavior>(this);
}

Owned<TcxCustomGridViewStyles> TcxGridCardView::MakeStyles() {
    return NewOwned<TcxGridCardViewStyles>(this);
}

void TcxGridCardView::SetLayoutDirection(TcxGridCardViewLayoutDirection direction) {
    if (std::exchange(LayoutDirection_, direction) != direction)
        PostSizeChange();
}

void TcxGridCardView::CopyFromView(const TcxCustomGridView& source) {
    if (const auto* view = qobject_cast<const TcxGridCardView*>(&source))
        SetLayoutDirection(view->LayoutDirection());
    TcxCustomGridTableView::CopyFromView(source);
}

// What is seen

std::shared_ptr<const TcxGridLayout> TcxGridCardView::MakeLayout(const TRect& room) {
    return BuildCardLayout(CardLayoutSettings(*this, room));
}

int TcxGridCardView::RowsFittingUpTo(int rowIndex) {
    return Site() ? CardsFittingUpTo(CardLayoutSettings(*this, LayoutRoom()), rowIndex) : 1;
}

void TcxGridCardView::PaintOn(TcxCanvas& canvas) {
    if (const auto layout = Layout())
        TcxGridCardPainting(*this, *layout, canvas).Run();
}

// As a detail it takes no more than its cards need.
TcxGridDetailsSize TcxGridCardView::MeasureIn(TSize room) {
    constexpr int margin = 7;
    NeedSite();
    const TcxGridCardViewSettings settings = CardLayoutSettings(*this, {0, 0, room.Width, room.Height});
    const auto layout = BuildCardLayout(settings);
    TcxGridDetailsSize details;
    details.Size.Height = settings.CardHeight + 2 * margin; // also without cards
    for (const TcxGridRowPlace& card : layout->Rows) {
        details.Size.Width = std::max(details.Size.Width, card.Bounds.Right + margin);
        details.Size.Height = std::max(details.Size.Height, card.Bounds.Bottom + margin);
    }
    if (layout->MaxTopRow > 0)
        details.Size.Width = room.Width;
    const int bar = room.Height - layout->Bounds.Bottom;
    details.Size.Height = std::max(std::min(details.Size.Height + bar, room.Height),
                                   settings.CardHeight + 2 * margin + bar); // never less than a card
    return details;
}

// Scrolling. It goes by whole columns or rows of cards.

void TcxGridCardView::DescribeScrollBar(TScrollBarKind kind) {
    const auto layout = Layout();
    if (!layout)
        return;
    const bool staysBesideNavigator = kind == sbHorizontal && !layout->Navigator.Empty();
    if ((kind == sbHorizontal) == layout->HasCardColumns)
        Site()->LoadRange(kind, {.Max = Controller().ScrollRange() - 1,
                                 .Step = layout->CardsPerStrip(),
                                 .Page = layout->VisibleRowCount,
                                 .Position = Controller().ScrollPosition(),
                                 .AllowHide = !staysBesideNavigator});
    else
        Site()->LoadRange(kind, {.Page = 1, .AllowHide = !staysBesideNavigator});
}

void TcxGridCardView::HandleScroll(TScrollBarKind, TScrollCode code, int& position) {
    Controller().ScrollRecords(code, position);
}

// Its settings in a stored layout

QStringList TcxGridCardView::ListStoredProperties() const {
    return QStringList{"CardWidth"} + TcxCustomGridTableView::ListStoredProperties();
}

TVariant TcxGridCardView::ReadStoredProperty(const QString& name) const {
    return name == "CardWidth" ? TVariant(OptionsView()->CardWidth())
                               : TcxCustomGridTableView::ReadStoredProperty(name);
}

void TcxGridCardView::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "CardWidth")
        OptionsView()->SetCardWidth(value.ToInteger());
    else
        TcxCustomGridTableView::WriteStoredProperty(name, value);
}
