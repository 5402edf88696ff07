#pragma once

#include "StringLists.h"
#include "cxPCLayout.h"

class TcxCustomTabControl;
class TcxTabs;

// One tab. It belongs to its list, which alone frees it.
class TcxTab : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(bool Highlighted READ Highlighted WRITE SetHighlighted)
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(bool Selected READ Selected WRITE SetSelected)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)

public:
    void Create(TcxTabs* owner, int index, const QString& caption);
    TPersistent* GetOwner() const override;
    bool StoresProperty(const QByteArray& name) const override;

    TcxCustomTabControl& Control() const;
    int Index() const { return Index_; }
    int GetVisibleIndex() const; // among the visible tabs; -1 when hidden

    const QString& Caption() const { return Caption_; }
    void SetCaption(const QString& caption);
    QString DisplayCaption() const; // without the marks of accelerators
    bool Enabled() const { return Enabled_; }
    void SetEnabled(bool enabled);
    bool Highlighted() const { return Highlighted_; }
    void SetHighlighted(bool highlighted);
    int ImageIndex() const { return ImageIndex_; }
    void SetImageIndex(int index);
    bool Selected() const { return Selected_; }
    void SetSelected(bool selected);
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible);

    // State
    bool IsHot() const;
    bool IsPressed() const;
    bool IsFocused() const; // by the keyboard
    bool IsMainTab() const; // the current one
    bool IsEffectivelyEnabled() const;
    bool IsShown() const { return !GetVisibleRect().Empty(); }
    int GetImageIndex() const; // that shows: -1 when there is no such image

    // Place
    int Width() const { return Place().Width; } // along the text
    int Row() const { return Place().Row; }
    TPoint Origin() const { return Place().Origin; }
    TcxTabPosition GetSide() const; // of the page, at which the tab lies
    bool TextHeadsToPage() const;   // the top of its text lies at the page
    TRect GetNormalRect() const;
    TRect GetFullRect() const;    // with the painter's correction
    TRect GetVisibleRect() const; // the part that isn't scrolled away

private:
    friend class TcxTabs;
    friend class TcxCustomTabControl;

    void Changed(TcxTabChange change);
    template <class T>
    void Change(T& setting, T value, TcxTabChange change);
    const TcxPCTabPlace& Place() const;
    void Hide();

    TcxTabs* Tabs_ = nullptr;
    QPointer<QObject> Object_;
    QString Caption_;
    int Index_ = -1;
    int ImageIndex_ = -1;
    bool Enabled_ = true;
    bool Highlighted_ = false;
    bool Selected_ = false;
    bool Visible_ = true;
};

// The tab indexes of the visible tabs, ascending. A place in this list is a visible index.
class TcxVisibleTabList {
public:
    int Count() const { return int(Tabs_.size()); }
    int GetTab(int visibleIndex) const;
    bool Find(int tabIndex, int& position) const; // where it is or would be
    int IndexOf(int tabIndex) const;
    void Add(int tabIndex);
    void Remove(int tabIndex);
    void Rebuild(const TcxTabs& tabs);

private:
    std::vector<int> Tabs_;
};

// The tabs of a control as a list of texts.
class TcxTabs : public TStrings {
    Q_OBJECT

public:
    using TStrings::Create;
    void Create(TcxCustomTabControl* control);
    TPersistent* GetOwner() const override;
    TcxCustomTabControl& Control() const { return *Control_; }

    int Count() const override { return int(Tabs_.size()); }
    QString Get(int index) const override;
    void Put(int index, const QString& text) override;
    QObject* GetObject(int index) const override;
    void PutObject(int index, QObject* object) override;
    void Insert(int index, const QString& text, QObject* object = nullptr) override;
    void Delete(int index) override;
    void Clear() override;
    void Move(int from, int to); // the tab keeps all it has

    TcxTab* GetTab(int index) const;
    TcxTab* GetVisibleTab(int visibleIndex) const;
    int VisibleTabCount() const { return VisibleTabs_.Count(); }
    const TcxVisibleTabList& VisibleTabs() const { return VisibleTabs_; }

    void NotifyChanged(int visibleIndex, TcxTabChange change);

protected:
    void Destroy() override;
    void SetUpdateState(bool updating) override;

private:
    friend class TcxTab;

    void Error(const char* method, int index) const;
    void TabsChanged(int from);

    TcxCustomTabControl* Control_ = nullptr;
    std::vector<Owned<TcxTab>> Tabs_;
    TcxVisibleTabList VisibleTabs_;
};
