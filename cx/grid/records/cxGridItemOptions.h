#pragma once

#include "Objects.h"

class TcxCustomGridTableItem;

namespace cxGridItemOptions {
Q_NAMESPACE

enum TcxGridItemShowEditButtons { isebDefault, isebNever, isebAlways };
Q_ENUM_NS(TcxGridItemShowEditButtons)
} // namespace cxGridItemOptions
using namespace cxGridItemOptions;

// What the user may do with one item. Each kind of items publishes what it can.
class TcxCustomGridTableItemOptions : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(bool Editing READ Editing WRITE SetEditing)
    Q_PROPERTY(bool Filtering READ Filtering WRITE SetFiltering)
    Q_PROPERTY(bool Focusing READ Focusing WRITE SetFocusing)
    Q_PROPERTY(bool IncSearch READ IncSearch WRITE SetIncSearch)
    Q_PROPERTY(cxGridItemOptions::TcxGridItemShowEditButtons ShowEditButtons READ ShowEditButtons WRITE
                   SetShowEditButtons)

public:
    void Create(TcxCustomGridTableItem* item);
    TPersistent* GetOwner() const override;
    void Assign(const TPersistent* source) override;

    TcxCustomGridTableItem* Item() const { return Item_; }

    bool Editing() const { return Editing_; }
    void SetEditing(bool allowed);
    bool Filtering() const { return Filtering_; }
    void SetFiltering(bool allowed);
    bool Focusing() const { return Focusing_; }
    void SetFocusing(bool allowed);
    bool Grouping = true;
    bool IncSearch() const { return IncSearch_; }
    void SetIncSearch(bool allowed);
    bool Moving = true;
    TcxGridItemShowEditButtons ShowEditButtons() const { return ShowEditButtons_; }
    void SetShowEditButtons(TcxGridItemShowEditButtons buttons);
    bool Sorting = true;

protected:
    void NoteChange();

private:
    TcxCustomGridTableItem* Item_ = nullptr;
    bool Editing_ = true;
    bool Filtering_ = true;
    bool Focusing_ = true;
    bool IncSearch_ = true;
    TcxGridItemShowEditButtons ShowEditButtons_ = isebDefault;
};
