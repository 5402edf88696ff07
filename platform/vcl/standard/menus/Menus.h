#pragma once

#include "Actions.h"
#include "Desktop.h"

Q_MOC_INCLUDE("Bitmap.h")

class TBitmap;
class TMenu;

// A key with Ctrl, Alt and Shift, written like "Ctrl+S".
struct TShortCut {
    int Key = 0; // 0: none
    TShiftState Shift;

    bool operator==(const TShortCut&) const = default;
};
QString ShortCutToText(TShortCut shortCut);
TShortCut TextToShortCut(const QString& text); // EConvertError when it is none

// One line of a menu, or the submenu behind it. The caption "-" is a separator.
class TMenuItem : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TCustomAction* Action READ Action WRITE SetAction)
    Q_PROPERTY(TBitmap* Bitmap READ Bitmap WRITE SetBitmap)
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(int HelpContext MEMBER HelpContext)
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(QString ShortCut READ ShortCutText WRITE SetShortCutText)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(TNotifyEvent OnClick MEMBER OnClick)

public:
    Q_INVOKABLE TMenuItem();
    ~TMenuItem() override;

    const std::vector<TMenuItem*>& Items() const { return Items_; }
    void Add(TMenuItem* item) { Insert(int(Items_.size()), item); }
    void Insert(int index, TMenuItem* item);
    void Clear(); // frees the items
    TMenuItem* Parent() const { return Parent_; }
    int Id() const { return Id_; } // by which the desktop tells that it was chosen

    TCustomAction* Action() const { return ActionLink_.Action(); } // carried out if there is no OnClick
    void SetAction(TCustomAction* action);
    const QString& Caption() const { return Caption_; }
    void SetCaption(const QString& caption);
    bool Checked() const { return Checked_; }
    void SetChecked(bool checked);
    bool Enabled() const { return Enabled_; }
    void SetEnabled(bool enabled);
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible);
    TBitmap* Bitmap() const { return Bitmap_.get(); } // may be null
    void SetBitmap(const TBitmap* bitmap);
    int ImageIndex() const { return ImageIndex_; } // in the images of the menu, or else of the action's list
    void SetImageIndex(int index);
    TShortCut ShortCut() const { return ShortCut_; }
    void SetShortCut(TShortCut shortCut);
    QString ShortCutText() const { return ShortCutToText(ShortCut_); }
    void SetShortCutText(const QString& text) { SetShortCut(TextToShortCut(text)); }

    bool CanClick() const; // it and all menus that lead to it are enabled
    virtual void Click();

    int HelpContext = 0;
    TNotifyEvent OnClick;

    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

protected:
    void Destroy() override;

private:
    friend class TMenu;

    template <class T>
    void Change(T& field, const T& value);
    void Leave();
    TMenu* Menu() const; // null: the item is in no menu
    void Changed();
    QImage Image() const;
    TMenuEntry Entry() const;

    const int Id_;
    TMenu* Menu_ = nullptr; // set in a menu's root item only
    TActionLink ActionLink_{*this};
    TMenuItem* Parent_ = nullptr;
    std::vector<TMenuItem*> Items_;
    QString Caption_;
    TShortCut ShortCut_;
    bool Checked_ = false;
    bool Enabled_ = true;
    bool Visible_ = true;
    Owned<TBitmap> Bitmap_;
    int ImageIndex_ = -1;
};

class TMenu : public TComponent {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    void DefineProperties(TFormFiler& filer) override;

    TMenuItem* Items() const { return Items_.get(); }
    TCustomImageList* Images() const { return Images_.List(); }
    void SetImages(TCustomImageList* images) { Images_.SetList(images); }
    bool IsShortCut(int key, TShiftState shift); // clicks the item that has it
    std::vector<TMenuEntry> Entries() const;     // as the desktop shows it
    TMenuItem* FindItem(int id) const;           // null when it has none of this number

    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

protected:
    friend class TMenuItem;

    void Destroy() override;
    virtual void MenuChanged() {}

private:
    Owned<TMenuItem> Items_;
    TChangeLink Images_;
};

// The menu bar of the form that owns it and names it as its menu.
class TMainMenu : public TMenu {
    Q_OBJECT

public:
    Q_INVOKABLE TMainMenu() = default;

protected:
    void MenuChanged() override;
};

class TPopupMenu : public TMenu {
    Q_OBJECT
    Q_PROPERTY(bool AutoPopup MEMBER AutoPopup)
    Q_PROPERTY(TNotifyEvent OnPopup MEMBER OnPopup)

public:
    Q_INVOKABLE TPopupMenu() = default;

    // At a point of the screen. Returns when it has closed; the chosen item's click is posted to the form.
    virtual void Popup(int x, int y);

    bool AutoPopup = true;               // a right click on a control that has the menu opens it
    QPointer<TComponent> PopupComponent; // for which it was opened last
    TNotifyEvent OnPopup;
};
