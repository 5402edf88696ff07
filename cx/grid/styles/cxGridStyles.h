#pragma once

#include "cxGridRecord.h"
#include "cxStyles.h"

class TcxCustomGridView;

// What is drawn, as far as its style may depend on it.
struct TcxStyleSubject {
    TcxCustomGridRecord Record{};
    QPointer<TcxCustomGridTableItem> Item{};
};

inline TcxViewParams WithColors(TcxViewParams params, TColor color, TColor textColor) {
    params.Color = color;
    params.TextColor = textColor;
    return params;
}

// The styles of a view or of a part of it.
class TcxCustomGridStyles : public TcxStyles {
    Q_OBJECT

public:
    virtual TcxCustomGridView* OwnerGridView() const = 0; // null: in none, or the styles are a sheet's

protected:
    void StyleChanged(int index) override;
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;

    void CopyStyles(const TcxCustomGridStyles& source, int first, int last);

    // The attributes with the style that a handler gives; `ask` calls the handler. Empty when it has freed
    // the view.
    template <class F>
    TcxViewParams GatherAsked(int index, const TcxStyleSubject& subject, F ask) const {
        const DestroyGuard guard(this);
        TcxStyle* style = nullptr;
        ask(style);
        return guard.Fired() ? TcxViewParams() : GatherStyleAttributes(index, style, &subject);
    }
};

class TcxCustomGridViewStyles : public TcxCustomGridStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* Background READ Background WRITE SetBackground)
    Q_PROPERTY(TcxCustomStyleSheet* StyleSheet READ StyleSheet WRITE SetStyleSheet)

public:
    enum { vsBackground = 0 };

    void Assign(const TPersistent* source) override;
    TcxCustomGridView* OwnerGridView() const override;

    TcxStyle* Background() const { return StyleAtIndex(vsBackground); }
    void SetBackground(TcxStyle* style) { SetStyleAtIndex(vsBackground, style); }

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;
};
