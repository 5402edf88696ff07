#pragma once

#include "Components.h"
#include "cxEditProperties.h"
#include "cxGridTableStyles.h"

class TcxCustomGridTableView;
class TcxEditStyle;

// One field of a table view as the user sees it: a column, or a row of a card. It joins a field of the data
// with the editor that shows and edits it.
class TcxCustomGridTableItem : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TcxCustomEditProperties* Properties READ Properties WRITE SetProperties)
    Q_PROPERTY(TcxCustomGridTableItemStyles* Styles READ Styles WRITE SetStyles)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)

public:
    Q_INVOKABLE TcxCustomGridTableItem() = default;
    void Create(TComponent* owner) override;

    TcxCustomGridTableView* GridView() const { return View_; }
    void AttachToView(TcxCustomGridTableView* view) { View_ = view; }
    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;

    int ID() const { return ID_; }
    void SetID(int id) { ID_ = id; }
    int Index() const; // in the view and in its data; -1 without a view

    const QString& Caption() const { return Caption_; }
    void SetCaption(const QString& caption);
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible);
    int Width() const { return Width_; }
    void SetWidth(int width);

    TcxCustomGridTableItemStyles* Styles() const { return Styles_.get(); }
    void SetStyles(const TcxCustomGridTableItemStyles* styles) { Styles_->Assign(styles); }

    // How its values are shown and edited
    TcxCustomEditProperties* Properties() const { return Properties_.get(); }
    void SetProperties(const TcxCustomEditProperties* properties);
    void SetPropertiesClass(ClassOf<TcxCustomEditProperties> propertiesClass);
    TcxCustomEditProperties* EffectiveProperties() const;

protected:
    void Destroy() override;
    virtual Owned<TcxCustomGridTableItemStyles> MakeStyles();

private:
    void NoteSizeChange();

    TcxCustomGridTableView* View_ = nullptr;
    int ID_ = -1;
    QString Caption_;
    bool Visible_ = true;
    int Width_ = 64;
    Owned<TcxCustomEditProperties> Properties_;
    Owned<TcxCustomGridTableItemStyles> Styles_;
};
