#pragma once

#include "Colors.h"
#include "Components.h"
#include "cxDataRelations.h"
#include "cxGridLevelStyles.h"
#include "cxGridRecord.h"

#include <QPointer>

class TcxCustomGrid;
class TcxCustomGridView;
class TcxGridLevel;

namespace cxGridLevel {
Q_NAMESPACE

enum TcxGridDetailTabsPosition { dtpNone, dtpLeft, dtpTop };
Q_ENUM_NS(TcxGridDetailTabsPosition)
} // namespace cxGridLevel
using namespace cxGridLevel;

// The looks of the room in which a level's child levels are shown.
class TcxGridLevelOptions : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(Colors::TColor DetailFrameColor READ DetailFrameColor WRITE SetDetailFrameColor)
    Q_PROPERTY(int DetailFrameWidth READ DetailFrameWidth WRITE SetDetailFrameWidth)
    Q_PROPERTY(cxGridLevel::TcxGridDetailTabsPosition DetailTabsPosition READ DetailTabsPosition WRITE
                   SetDetailTabsPosition)

public:
    void Create(TcxGridLevel* level) { Level_ = level; }
    void Assign(const TPersistent* source) override;

    TColor DetailFrameColor() const { return DetailFrameColor_; } // clDefault: the look's
    void SetDetailFrameColor(TColor color);
    TColor EffectiveFrameColor() const;
    int DetailFrameWidth() const { return DetailFrameWidth_; }
    void SetDetailFrameWidth(int width);
    TcxGridDetailTabsPosition DetailTabsPosition() const { return DetailTabsPosition_; }
    void SetDetailTabsPosition(TcxGridDetailTabsPosition position);

private:
    TcxGridLevel* Level_ = nullptr;
    TColor DetailFrameColor_ = clDefault;
    int DetailFrameWidth_ = 1;
    TcxGridDetailTabsPosition DetailTabsPosition_ = dtpNone;
};

// What a master record owns to show the details of one level.
class TcxGridDetailLink : public TcxDetailLinkObject {
public:
    explicit TcxGridDetailLink(Owned<TcxCustomGridView> view);
    ~TcxGridDetailLink() override;

    TcxCustomGridView* View() const; // null: it has none, or it has gone

private:
    QPointer<TcxCustomGridView> View_;
};

using TcxGridLevelGetGridViewEvent =
    TEvent<TcxGridLevel*, const TcxCustomGridRecord& /*master*/, TcxCustomGridView*&>;

// A place for a view in a grid. The grid's root level is invisible. Those below it are the top levels, of
// which one is active. The levels below another one show the details of its records.
class TcxGridLevel : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TcxCustomGridView* GridView READ GridView WRITE SetGridView)
    Q_PROPERTY(int MaxDetailHeight READ MaxDetailHeight WRITE SetMaxDetailHeight)
    Q_PROPERTY(TcxGridLevelOptions* Options READ Options WRITE SetOptions)
    Q_PROPERTY(TcxGridLevelStyles* Styles READ Styles WRITE SetStyles)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(TNotifyEvent StylesEvents MEMBER StylesEvents)
    Q_PROPERTY(TcxGridLevelGetGridViewEvent OnGetGridView MEMBER OnGetGridView)

public:
    Q_INVOKABLE TcxGridLevel() = default;
    void Create(TComponent* owner) override;

    const QString& Caption() const { return Caption_; }
    void SetCaption(const QString& caption);
    TcxCustomGridView* GridView() const;
    void SetGridView(TcxCustomGridView* view); // takes it from the level that had it
    int MaxDetailHeight() const { return MaxDetailHeight_; }
    void SetMaxDetailHeight(int height); // 0: no limit
    int LimitDetailHeight(int height) const;
    TcxGridLevelOptions* Options() const { return Options_.get(); }
    void SetOptions(const TcxGridLevelOptions* options) { Options_->Assign(options); }
    TcxGridLevelStyles* Styles() const { return Styles_.get(); }
    void SetStyles(const TcxGridLevelStyles* styles) { Styles_->Assign(styles); }
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible);

    // In the tree
    TcxCustomGrid* Grid() const { return Grid_; }
    TcxGridLevel* Parent() const { return Parent_; }
    const std::vector<TcxGridLevel*>& Children() const { return Children_; }
    std::vector<TcxGridLevel*> VisibleChildren() const;
    TcxGridLevel* FirstVisibleChild() const; // null: none
    bool HasVisibleChildren() const { return FirstVisibleChild() != nullptr; }
    int IndexInParent() const;
    bool IsRoot() const { return !Parent_; }
    bool IsTopLevel() const { return Parent_ && Parent_->IsRoot(); }
    TcxGridLevel& TopLevel(); // this one, or that above it
    bool IsActive() const;
    void Activate(bool active); // of the top levels only
    bool IsVisibleChain() const;
    bool IsShownNow() const; // the same, and its top level is the active one

    void AddChild(TcxGridLevel* child);
    void RemoveChild(TcxGridLevel* child);
    void PostGridChange();

    // Details: the level's place in the data of its parent's view, and a view for the details of one record.
    TcxCustomDataRelation* Relation() const { return Relation_; }
    std::unique_ptr<TcxGridDetailLink> ViewForMasterRecord(TcxCustomDataRelation& relation, int masterRecord);

    bool IsGoing() const override;
    const TPersistent* Whole() const override;
    bool GoesAfterHandlers() const override { return true; }
    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

    TNotifyEvent StylesEvents;
    TcxGridLevelGetGridViewEvent OnGetGridView; // null: no details for that record

protected:
    void BeforeDestruction() override;
    void Destroy() override;

private:
    friend class TcxCustomGrid;

    TcxCustomGridView* PatternFor(const TcxCustomDataController& data, int masterRecord);
    void LetGoOfView();
    void TakeView(TcxCustomGridView& view);
    void ForEachChild(void (TcxGridLevel::*act)());
    void LinkToParent();
    void FreeRelation();
    void AttachViewToRelation();
    void JoinGrid(TcxCustomGrid* grid);

    TcxCustomGrid* Grid_ = nullptr;
    TcxGridLevel* Parent_ = nullptr;
    std::vector<TcxGridLevel*> Children_;
    TcxCustomDataRelation* Relation_ = nullptr; // the parent view's data own it
    QPointer<TcxCustomGridView> GridView_;
    Owned<TcxGridLevelOptions> Options_;
    Owned<TcxGridLevelStyles> Styles_;
    QString Caption_;
    int MaxDetailHeight_ = 0;
    bool Visible_ = true;
};
