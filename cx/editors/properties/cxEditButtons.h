#pragma once

#include "Bitmap.h"
#include "Collections.h"
#include "cxEditTypes.h"

// A button inside the frame of an editor.
class TcxEditButton : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(bool Default READ Default WRITE SetDefault)
    Q_PROPERTY(TBitmap* Glyph READ Glyph WRITE SetGlyph)
    Q_PROPERTY(cxEditTypes::TcxEditButtonKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(bool LeftAlignment READ LeftAlignment WRITE SetLeftAlignment)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)

public:
    Q_INVOKABLE TcxEditButton() = default;
    void Create(TCollection* collection) override;
    void Assign(const TPersistent* source) override;

    bool Default() const { return Default_; } // clicked by ClickKey; at most one button is
    void SetDefault(bool isDefault);
    TBitmap* Glyph() const { return Glyph_.get(); }
    void SetGlyph(const TBitmap* glyph); // null: none
    TcxEditButtonKind Kind() const { return Kind_; }
    void SetKind(TcxEditButtonKind kind) { Store(Kind_, kind); }
    bool LeftAlignment() const { return LeftAlignment_; }
    void SetLeftAlignment(bool left) { Store(LeftAlignment_, left); }
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible) { Store(Visible_, visible); }
    int Width() const { return Width_; } // 0: as wide as its kind is
    void SetWidth(int width) { Store(Width_, width); }

protected:
    void Destroy() override;

private:
    template <class T>
    void Store(T& field, T value) {
        if (std::exchange(field, value) != value)
            Changed();
    }

    Owned<TBitmap> Glyph_;
    bool Default_ = false;
    TcxEditButtonKind Kind_ = bkDown;
    bool LeftAlignment_ = false;
    bool Visible_ = true;
    int Width_ = 0;
};

class TcxEditButtons : public TOwnedCollection {
    Q_OBJECT

public:
    using TOwnedCollection::Create;
    virtual void Create(TPersistent* owner);

    TcxEditButton* ButtonByIndex(int index) const { return static_cast<TcxEditButton*>(Items(index)); }
    int VisibleCount() const;

    TNotifyEvent OnChange;

protected:
    void Update(TCollectionItem*) override { OnChange(this); }
};
