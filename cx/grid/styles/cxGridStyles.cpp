#include "cxGridStyles.h"

#include "cxGrid.h"
#include "cxGridCustomView.h"

void TcxCustomGridStyles::StyleChanged(int) {
    if (TcxCustomGridView* view = OwnerGridView())
        view->PostSizeChange();
}

TcxViewParams TcxCustomGridStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    TcxViewParams params = TcxStyles::DefaultAttributes(index, subject);
    const TcxCustomGridView* view = OwnerGridView();
    const TcxControl* shownBy = view ? view->Grid() : nullptr;
    if (view && !shownBy)
        shownBy = view->Site();
    if (shownBy)
        params.Font = shownBy->Font(); // its own: its parent may go, and that font with it
    return params;
}

void TcxCustomGridStyles::CopyStyles(const TcxCustomGridStyles& source, int first, int last) {
    for (int index = first; index <= last; ++index)
        SetStyleAtIndex(index, source.StyleAtIndex(index));
}

// Of a view

TcxCustomGridView* TcxCustomGridViewStyles::OwnerGridView() const {
    return qobject_cast<TcxCustomGridView*>(Owner());
}

TcxViewParams TcxCustomGridViewStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    TcxViewParams params = TcxCustomGridStyles::DefaultAttributes(index, subject);
    if (index == vsBackground && OwnerGridView())
        params.Color = OwnerGridView()->ViewLookAndFeelPainter()->StdContentColor();
    return params;
}

void TcxCustomGridViewStyles::Assign(const TPersistent* source) {
    TcxCustomGridStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxCustomGridViewStyles*>(source))
        SetBackground(styles->Background());
}
