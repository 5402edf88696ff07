#pragma once

#include "Bitmap.h"
#include "Fonts.h"
#include "cxClasses.h"
#include "cxLookAndFeelPainters.h"

#include <map>
#include <set>

class TcxCustomStyleSheet;
class TcxCustomStyles;
class TcxStyleRepository;
struct TcxStyleSubject;

// There is no `using namespace` for it, since editors have values of the same names.
namespace cxStyles {
Q_NAMESPACE

enum TcxStyleValue { svBitmap = 1, svColor = 2, svFont = 4, svTextColor = 8 };
Q_DECLARE_FLAGS(TcxStyleValues, TcxStyleValue)
Q_FLAG_NS(TcxStyleValues)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxStyleValues)
} // namespace cxStyles
using cxStyles::TcxStyleValue;
using cxStyles::TcxStyleValues;

// What lives in a repository.
class TcxStyleRepositoryItem : public TcxComponent {
    Q_OBJECT

public:
    TcxStyleRepository* Repository() const;
    void SetRepository(TcxStyleRepository* repository);
    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override; // a repository, else EInvalidOperation

protected:
    void Destroy() override;

private:
    QPointer<TcxStyleRepository> Repository_; // may go while the item does
};

// Many slots may share a style. Their owners are told when it changes, and drop it when it is freed.
class TcxCustomStyle : public TcxStyleRepositoryItem {
    Q_OBJECT

public:
    virtual void ResetValues() {}

protected:
    void Destroy() override;
    void SignalUsers();

private:
    friend class TcxCustomStyles;

    TcxListenerList<TcxCustomStyles> Users_;
};

// Colours, a font and a picture. What isn't assigned is left to the part that is drawn.
class TcxStyle : public TcxCustomStyle {
    Q_OBJECT
    Q_PROPERTY(cxStyles::TcxStyleValues AssignedValues READ AssignedValues WRITE SetAssignedValues)
    Q_PROPERTY(Colors::TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(TBitmap* Bitmap READ Bitmap WRITE SetBitmap)
    Q_PROPERTY(TFont* Font READ Font WRITE SetFont)
    Q_PROPERTY(Colors::TColor TextColor READ TextColor WRITE SetTextColor)

public:
    Q_INVOKABLE TcxStyle() = default;
    void Create(TComponent* owner) override;
    void Assign(const TPersistent* source) override;
    bool StoresProperty(const QByteArray& name) const override;

    TcxStyleValues AssignedValues() const { return AssignedValues_; }
    void SetAssignedValues(TcxStyleValues values);
    TColor Color() const { return Color_; }
    void SetColor(TColor color) { PutColor(cxStyles::svColor, Color_, color); } // clDefault: not assigned
    TBitmap* Bitmap() const { return Bitmap_.get(); }
    void SetBitmap(const TBitmap* bitmap) { Bitmap_->Assign(bitmap); } // an empty one: not assigned
    TFont* Font() const { return Font_.get(); }
    void SetFont(const TFont* font) { Font_->Assign(font); }
    TColor TextColor() const { return TextColor_; }
    void SetTextColor(TColor color) { PutColor(cxStyles::svTextColor, TextColor_, color); }
    void ResetValues() override; // the font keeps its settings, though they aren't assigned any more

private:
    void PutColor(TcxStyleValue value, TColor& field, TColor color);
    void PartChanged(TcxStyleValue value, bool assigned);

    TcxStyleValues AssignedValues_;
    TColor Color_ = clDefault;
    Owned<TBitmap> Bitmap_;
    Owned<TFont> Font_;
    TColor TextColor_ = clDefault;
};

inline bool HasStyleValue(const TcxStyle* style, TcxStyleValue value) {
    return style && style->AssignedValues().testFlag(value);
}

// The numbered slots for styles that a view, a column or another part of a grid has. What a slot doesn't hold
// is looked for in the style sheet, and in the sheets behind that.
class TcxCustomStyles : public TcxInterfacedPersistent {
    Q_OBJECT

public:
    void Assign(const TPersistent* source) override; // the sheet; descendants copy their slots

    TcxCustomStyle* GetStyle(int index) const;
    void SetStyle(int index, TcxCustomStyle* style); // null: that of the sheet, if any

    TcxCustomStyleSheet* StyleSheet() const { return StyleSheet_; }
    void SetStyleSheet(TcxCustomStyleSheet* sheet); // ignores one that can't be used
    bool CanUseStyleSheet(const TcxCustomStyleSheet* sheet) const;
    TcxCustomStyleSheet* OwnerSheet() const { return OwnerSheet_; } // whose styles these are, or null

protected:
    void Destroy() override;

    virtual void StyleChanged(int index) { Q_UNUSED(index) }

private:
    friend class TcxCustomStyle;
    friend class TcxCustomStyleSheet;

    TcxCustomStyle* OwnStyle(int index) const;
    void PutOwnStyle(int index, TcxCustomStyle* style);
    std::vector<int> SlotsOf(const TcxCustomStyle* style) const;
    std::set<int> SlotsOfSheets() const;
    void NotifyStyleChange(int index);

    std::map<int, TcxCustomStyle*> Slots_;
    TcxCustomStyleSheet* StyleSheet_ = nullptr;
    TcxCustomStyleSheet* OwnerSheet_ = nullptr;
};

// The colours, fonts and pictures with which the parts of a grid are drawn.
class TcxStyles : public TcxCustomStyles {
    Q_OBJECT

public:
    TcxStyle* StyleAtIndex(int index) const { return static_cast<TcxStyle*>(GetStyle(index)); }
    void SetStyleAtIndex(int index, TcxStyle* style) { SetStyle(index, style); }

    // What `style` assigns, then what the slot's style does, then the defaults for the subject. Both may be
    // null. Backgrounds span many cells, so bitmaps are asked for by themselves.
    TcxViewParams GatherStyleAttributes(int index, const TcxStyle* style = nullptr,
                                        const TcxStyleSubject* subject = nullptr) const;
    const TBitmap* GetStyleBitmap(int index) const; // null: none

protected:
    virtual TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const;
};

// A set of styles with a name, for all who choose it.
class TcxCustomStyleSheet : public TcxStyleRepositoryItem {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)

public:
    void Create(TComponent* owner) override;
    void Assign(const TPersistent* source) override;
    bool StoresProperty(const QByteArray& name) const override;
    void DefineProperties(TFormFiler& filer) override;

    bool BuiltIn() const { return BuiltIn_; } // it came with a form's design
    QString Caption() const { return Caption_.isEmpty() ? Name() : Caption_; }
    void SetCaption(const QString& caption);
    TcxCustomStyles* StylesObject() const { return Styles_.get(); }
    void AssignStylesObject(const TcxCustomStyles* styles) { Styles_->Assign(styles); }

protected:
    void Destroy() override;

    virtual Owned<TcxCustomStyles> MakeStyles() = 0;

private:
    friend class TcxCustomStyles;

    bool BuiltIn_ = false;
    QString Caption_;
    Owned<TcxCustomStyles> Styles_;
    TcxListenerList<TcxCustomStyles> Users_;
};

// Keeps styles and sheets for the forms that use them. They go with it.
class TcxStyleRepository : public TComponent {
    Q_OBJECT

public:
    Q_INVOKABLE TcxStyleRepository() = default;

    std::vector<TcxCustomStyle*> Styles() const { return ItemsOf<TcxCustomStyle>(); }
    std::vector<TcxCustomStyleSheet*> StyleSheets() const { return ItemsOf<TcxCustomStyleSheet>(); }

    // The owner is the repository, unless another is named.
    TcxCustomStyle* CreateStyle(ClassOf<TcxCustomStyle> type) { return CreateStyleOwned(type, this); }
    TcxCustomStyle* CreateStyleOwned(ClassOf<TcxCustomStyle> type, TComponent* owner) {
        return Adopt(type.New(owner));
    }
    TcxCustomStyleSheet* CreateStyleSheet(ClassOf<TcxCustomStyleSheet> type) {
        return CreateStyleSheetOwned(type, this);
    }
    TcxCustomStyleSheet* CreateStyleSheetOwned(ClassOf<TcxCustomStyleSheet> type, TComponent* owner) {
        return Adopt(type.New(owner));
    }

    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

protected:
    void Destroy() override;

private:
    friend class TcxStyleRepositoryItem;

    template <class T>
    std::vector<T*> ItemsOf() const {
        std::vector<T*> items;
        for (TcxStyleRepositoryItem* item : Items_)
            if (auto* fitting = qobject_cast<T*>(item))
                items.push_back(fitting);
        return items;
    }
    template <class T>
    T* Adopt(T* item) {
        item->SetRepository(this);
        return item;
    }

    std::vector<TcxStyleRepositoryItem*> Items_;
};
