#pragma once

#include "Components.h"
#include "ImageLists.h"

#include <QMetaProperty>

class TActionLink;
class TActionList;

// Something that the user can do, with the looks that all its buttons and menu items share.
class TCustomAction : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(int HelpContext READ HelpContext WRITE SetHelpContext)
    Q_PROPERTY(QString Hint READ Hint WRITE SetHint)
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(QString ShortCut READ ShortCut WRITE SetShortCut)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(TNotifyEvent OnExecute MEMBER OnExecute)
    Q_PROPERTY(TNotifyEvent OnUpdate MEMBER OnUpdate)

public:
    TActionList* ActionList() const { return ActionList_; } // may be null

    const QString& Caption() const { return Caption_; }
    void SetCaption(const QString& caption) { Change("Caption", Caption_, caption); }
    bool Checked() const { return Checked_; }
    void SetChecked(bool checked) { Change("Checked", Checked_, checked); }
    bool Enabled() const { return Enabled_; }
    void SetEnabled(bool enabled) { Change("Enabled", Enabled_, enabled); }
    int HelpContext() const { return HelpContext_; }
    void SetHelpContext(int context) { Change("HelpContext", HelpContext_, context); }
    const QString& Hint() const { return Hint_; }
    void SetHint(const QString& hint) { Change("Hint", Hint_, hint); }
    int ImageIndex() const { return ImageIndex_; } // in the images of the action list; -1: none
    void SetImageIndex(int index) { Change("ImageIndex", ImageIndex_, index); }
    const QString& ShortCut() const { return ShortCut_; } // like "Ctrl+S"
    void SetShortCut(const QString& shortCut) { Change("ShortCut", ShortCut_, shortCut); }
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible) { Change("Visible", Visible_, visible); }

    // Without a handler the focused control and its parents are asked, by their ExecuteAction and
    // UpdateAction. False when nobody did it.
    bool Execute();
    bool Update(); // before the action is carried out and when the program is idle

    TNotifyEvent OnExecute;
    TNotifyEvent OnUpdate;

    // Standard actions know what to do with some kinds of components.
    virtual bool HandlesTarget(TComponent* target) const;
    virtual void ExecuteTarget(TComponent* target) { Q_UNUSED(target) }
    virtual void UpdateTarget(TComponent* target) { Q_UNUSED(target) }

    void Create(TComponent* owner) override;
    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;

protected:
    void Destroy() override;

private:
    friend class TActionLink;
    friend class TActionList;
    friend void UpdateActions();

    template <class T>
    void Change(const char* property, T& field, const T& value) {
        if (field != value && TellLinks(property, value))
            field = value;
    }
    bool TellLinks(const char* property, const QVariant& value); // false: the action has gone meanwhile

    TActionList* ActionList_ = nullptr;
    std::vector<TActionLink*> Links_;
    QString Caption_;
    bool Checked_ = false;
    bool Enabled_ = true;
    int HelpContext_ = 0;
    QString Hint_;
    int ImageIndex_ = -1;
    QString ShortCut_;
    bool Visible_ = true;
};

class TAction : public TCustomAction {
    Q_OBJECT

public:
    Q_INVOKABLE TAction() = default;
};

// Actions that take their images from one list.
class TActionList : public TComponent {
    Q_OBJECT

public:
    Q_INVOKABLE TActionList() = default;

    const std::vector<TCustomAction*>& Actions() const { return Actions_; }
    TCustomImageList* Images() const { return Images_.List(); }
    void SetImages(TCustomImageList* images) { Images_.SetList(images); }

    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

protected:
    void Destroy() override;

private:
    friend class TCustomAction;

    std::vector<TCustomAction*> Actions_;
    TChangeLink Images_;
};

// Lets a control or a menu item follow an action. Each property that both have follows as long as the two
// have the same value; an own value stays.
class TActionLink {
public:
    explicit TActionLink(TComponent& client) : Client_(client) {}
    virtual ~TActionLink() { SetAction(nullptr); }
    TActionLink(const TActionLink&) = delete;
    TActionLink& operator=(const TActionLink&) = delete;

    TCustomAction* Action() const { return Action_; } // null when it has gone
    void SetAction(TCustomAction* action);

    // Gives the client the action's values, or only those for which it has none of its own.
    void TakeValues(bool keepOwn);

    // True while the action changes the client: the client's Click() does nothing then.
    bool Following() const { return *Following_; }

protected:
    virtual bool IsLinked(const QByteArray& property) const;
    virtual void SetValue(const QByteArray& property, const QVariant& value);
    TComponent& Client() const { return Client_; }

private:
    friend class TCustomAction;

    QMetaProperty ClientProperty(QByteArray name) const; // invalid when it has none
    void Follow(const QByteArray& property, const QVariant& value);

    TComponent& Client_;
    TCustomAction* Action_ = nullptr;
    const std::shared_ptr<bool> Following_ =
        std::make_shared<bool>(); // outlives a link that the client's setter frees
};

// Updates all actions that controls or menu items follow. Called when the program is idle.
void UpdateActions();
