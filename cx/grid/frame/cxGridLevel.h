#pragma once

#include "Components.h"

#include <QPointer>

class TcxCustomGrid;
class TcxCustomGridView;

// A place for a view in a grid. The grid's root level is invisible; those below it are the top levels, of
// which one is active.
class TcxGridLevel : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TcxCustomGridView* GridView READ GridView WRITE SetGridView)

public:
    Q_INVOKABLE TcxGridLevel() = default;

    TcxCustomGrid* Grid() const { return Grid_; }
    void SetGrid(TcxCustomGrid* grid) { Grid_ = grid; }
    TcxGridLevel* Parent() const { return Parent_; }
    const std::vector<TcxGridLevel*>& Children() const { return Children_; }
    TcxCustomGridView* GridView() const { return GridView_; }
    void SetGridView(TcxCustomGridView* view);

    void AddChild(TcxGridLevel* child);
    void RemoveChild(TcxGridLevel* child);

    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

protected:
    void Destroy() override;

private:
    TcxCustomGrid* Grid_ = nullptr;
    TcxGridLevel* Parent_ = nullptr;
    std::vector<TcxGridLevel*> Children_;
    QPointer<TcxCustomGridView> GridView_;
};
