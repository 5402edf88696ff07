#pragma once

#include "Bitmap.h"
#include "Components.h"
#include "Memos.h"

#include <QPointer>

class TcxCustomGridView;

// What has to be worked out anew before a view is seen again.
enum TcxGridChange {
    gcLayout = 1, // places, within the same room
    gcSize = 2,   // perhaps also how much room the view needs
    gcRepaint = 4,
    gcScroll = 8, // other rows or columns are seen of the same picture
};
Q_DECLARE_FLAGS(TcxGridChanges, TcxGridChange)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxGridChanges)

// The base of the settings that a view holds in groups.
class TcxCustomGridOptions : public TPersistent {
    Q_OBJECT

public:
    virtual void Create(TcxCustomGridView* view);

    TcxCustomGridView* GridView() const { return View_; }
    TPersistent* GetOwner() const override;
    void Assign(const TPersistent* source) override; // of the same kind; descendants copy their settings

    virtual void ComponentGone(TComponent* component) { Q_UNUSED(component) }

protected:
    void Destroy() override;
    void NoteChange(TcxGridChanges changes);

    // Stores a setting, and notes `changes` if the value is new. False: it isn't.
    template <class T>
    bool Change(T& field, const std::type_identity_t<T>& value, TcxGridChanges changes = gcLayout) {
        if (field == value)
            return false;
        field = value;
        NoteChange(changes);
        return true;
    }

private:
    TcxCustomGridView* View_ = nullptr;
};

class TcxCustomGridOptionsSelection : public TcxCustomGridOptions {
    Q_OBJECT
};

class TcxCustomGridOptionsView : public TcxCustomGridOptions {
    Q_OBJECT
    Q_PROPERTY(Memos::TScrollStyle ScrollBars READ ScrollBars WRITE SetScrollBars)

public:
    void Assign(const TPersistent* source) override;

    TScrollStyle ScrollBars() const { return ScrollBars_; }
    void SetScrollBars(TScrollStyle scrollBars);

private:
    TScrollStyle ScrollBars_ = ssBoth;
};

// The pictures behind the parts of a view, by number. Descendants name and publish them.
class TcxCustomGridBackgroundBitmaps : public TcxCustomGridOptions {
    Q_OBJECT
    Q_PROPERTY(TBitmap* Background READ Background WRITE SetBackground)

public:
    static constexpr int BackgroundIndex = 0;

    void Assign(const TPersistent* source) override;

    TBitmap* BitmapAtIndex(int index); // made when it is missing
    void SetBitmapAtIndex(int index, const TBitmap* bitmap) { BitmapAtIndex(index)->Assign(bitmap); }
    const TBitmap* EffectiveBitmap(int index) const; // its own, else that of the style; null: none
    TBitmap* Background() { return BitmapAtIndex(BackgroundIndex); }
    void SetBackground(const TBitmap* bitmap) { SetBitmapAtIndex(BackgroundIndex, bitmap); }

protected:
    virtual int StyleIndexForBitmap(int index) const { return index == BackgroundIndex ? 0 : -1; }

private:
    const TBitmap* OwnBitmap(int index) const; // null: it was never asked for

    std::vector<Owned<TBitmap>> Bitmaps_;
};

// After `main` was renamed: parts of the same owner whose names begin with the old name get the new one there
// ("Grid1Level1" becomes "BooksLevel1").
void RenameSubComponents(const TComponent& main, const QString& oldName,
                         const std::vector<TComponent*>& parts);
