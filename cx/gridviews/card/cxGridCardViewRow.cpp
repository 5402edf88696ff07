#include "cxGridCardViewRow.h"

#include "Guards.h"
#include "cxGridCardView.h"

void TcxGridCardViewRowOptions::Assign(const TPersistent* source) {
    if (const auto* options = qobject_cast<const TcxGridCardViewRowOptions*>(source))
        SetShowCaption(options->ShowCaption());
    TcxCustomGridTableItemOptions::Assign(source);
}

void TcxGridCardViewRowOptions::SetShowCaption(bool show) {
    if (std::exchange(ShowCaption_, show) != show)
        NoteChange();
}

// Styles

void TcxGridCardViewRowStyles::Assign(const TPersistent* source) {
    TcxCustomGridTableItemStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxGridCardViewRowStyles*>(source)) {
        CopyStyles(*styles, isCaptionRow, isCaption);
        OnGetCaptionStyle = styles->OnGetCaptionStyle;
        OnGetCaptionRowStyle = styles->OnGetCaptionRowStyle;
    }
}

TcxViewParams TcxGridCardViewRowStyles::CaptionParams(const TcxCustomGridRecord& record) const {
    return GatherAsked(isCaption, {record, Item()}, [&](TcxStyle*& style) {
        OnGetCaptionStyle(Item()->GridView(), record, Item(), style);
    });
}

TcxViewParams TcxGridCardViewRowStyles::CaptionRowParams(const TcxCustomGridRecord& record) const {
    return GatherAsked(isCaptionRow, {record, Item()}, [&](TcxStyle*& style) {
        OnGetCaptionRowStyle(Item()->GridView(), record, Item(), style);
    });
}

TcxViewParams TcxGridCardViewRowStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    const TcxGridCardView* view = static_cast<TcxGridCardViewRow*>(Item())->GridView();
    const TcxCustomGridRecord record = subject ? subject->Record : TcxCustomGridRecord();
    if (view && index == isCaptionRow)
        return view->Styles()->CaptionRowParams(record, Item());
    if (view && index == isCaption)
        return view->Styles()->RowCaptionParams(record, Item());
    return TcxCustomGridTableItemStyles::DefaultAttributes(index, subject);
}

// The row

void TcxGridCardViewRow::Create(TComponent* owner) {
    TcxCustomGridTableItem::Create(owner);
    SetHeaderAlignmentVert(vaTop);
}

Owned<TcxCustomGridTableItemOptions> TcxGridCardViewRow::MakeOptions() {
    return NewOwned<TcxGridCardViewRowOptions>(this);
}

Owned<TcxCustomGridTableItemStyles> TcxGridCardViewRow::MakeStyles() {
    return NewOwned<TcxGridCardViewRowStyles>(this);
}

void TcxGridCardViewRow::Assign(const TPersistent* source) {
    if (const auto* row = qobject_cast<const TcxGridCardViewRow*>(source))
        SetKind(row->Kind());
    TcxCustomGridTableItem::Assign(source);
}

TcxGridCardView* TcxGridCardViewRow::GridView() const {
    return static_cast<TcxGridCardView*>(TcxCustomGridTableItem::GridView());
}

void TcxGridCardViewRow::SetKind(TcxGridCardViewRowKind kind) {
    if (std::exchange(Kind_, kind) == kind || !Visible())
        return;
    WhileAlive(
        this,
        [&] {
            if (!FocusingAllowed())
                ChangeFocusedState(false);
        },
        [&] { NoteLayoutChange(); });
}

QString TcxGridCardViewRow::CaptionText() const {
    const QChar separator = GridView()->OptionsView()->CaptionSeparator();
    return separator.isNull() ? Caption() : Caption() + separator;
}

bool TcxGridCardViewRow::FocusingAllowed() const {
    return Kind_ == rkData && TcxCustomGridTableItem::FocusingAllowed();
}

// Its settings in a stored layout

QStringList TcxGridCardViewRow::ListStoredProperties() const {
    return TcxCustomGridTableItem::ListStoredProperties() << "Kind";
}

TVariant TcxGridCardViewRow::ReadStoredProperty(const QString& name) const {
    return name == "Kind" ? TVariant(int(Kind_)) : TcxCustomGridTableItem::ReadStoredProperty(name);
}

void TcxGridCardViewRow::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "Kind")
        SetKind(value.ToInteger() == rkCaption ? rkCaption : rkData);
    else
        TcxCustomGridTableItem::WriteStoredProperty(name, value);
}
