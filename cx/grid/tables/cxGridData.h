#pragma once

#include "cxData.h"

class TcxCustomGridTableItem;
class TcxCustomGridTableView;
class TcxGridItemDataBinding;

// What a view asks its data before it scrolls or stores settings itself. Data that hold only some of their
// records at a time do it instead.
class IcxGridDataControllerHooks {
public:
    virtual void RecheckBufferSize() {} // as the view now shows more or fewer records
    virtual bool ScrollRecords(bool forward) {
        Q_UNUSED(forward)
        return false; // the view does it
    }
    virtual bool ScrollPage(bool forward) {
        Q_UNUSED(forward)
        return false;
    }
    virtual int ScrollPosition() const { return -1; } // the view knows it
    virtual int ScrollRange() const { return -1; }
    virtual bool SetScrollPosition(int position) {
        Q_UNUSED(position)
        return false;
    }

    virtual bool IsAtBOF() const = 0; // for navigators
    virtual bool IsAtEOF() const = 0;

    virtual Owned<TcxGridItemDataBinding> MakeItemDataBinding(TcxCustomGridTableItem* item) = 0;

    // Settings of the data's own filter in a stored layout. Nothing, or false: the name isn't one of them.
    virtual std::optional<TVariant> ReadFilterProperty(const QString& name) const {
        Q_UNUSED(name)
        return std::nullopt;
    }
    virtual bool WriteFilterProperty(const QString& name, const TVariant& value) {
        Q_UNUSED(name)
        Q_UNUSED(value)
        return false;
    }

protected:
    ~IcxGridDataControllerHooks() = default;
};

// What data controllers of table views have in common, wherever their records are: their items are the
// view's. See cxGridDataAnswers.h.
template <class TData>
class TcxGridDataOf : public TData, public IcxGridDataControllerHooks {
public:
    using TData::Create;
    void Create(TcxCustomGridTableView* view);

    TcxCustomGridTableView* OwnerGridView() const { return View_; }

    bool IsAtBOF() const override;
    bool IsAtEOF() const override;

    // Items
    QObject* ItemObject(int index) const override;
    int ItemIDOf(const QObject* item) const override;
    void ItemValueTypeChanged(int itemIndex) override;
    QString ItemFilterCaption(const QObject* item) const override;
    bool ItemSortsByDisplayText(int itemIndex, bool defaultValue) const override;
    QString DisplayTextAt(int record, int itemIndex) const override;

    // Selecting and editing
    bool CanSelectRow(int rowIndex) const override;
    TcxEditedForm ItemEditedForm(int itemIndex) const override;
    bool FocusItemEditor(int itemIndex) override;
    void UpdateEditData() override;
    bool IsBeingTyped() const override;
    void RecordRenumbered(qint64 old, qint64 now) override;

    // Details are shown by clones that the levels make.
    int DefaultDetailRelationIndex() const override;
    std::unique_ptr<TcxDetailLinkObject> MakeDetailObject(TcxCustomDataRelation& relation,
                                                          int record) override;
    TcxCustomDataController* ControllerOfDetailObject(TcxDetailLinkObject* object) const override;

    ClassOf<TcxDataSummaryItem> SummaryItemClass() const override;
    ClassOf<TcxDataSummaryGroupItemLink> SummaryGroupItemLinkClass() const override;

private:
    TcxCustomGridTableView* View_ = nullptr;
};

// The records of a table view that keeps them itself.
class TcxGridDataController : public TcxGridDataOf<TcxDataController> {
    Q_OBJECT

public:
    Owned<TcxGridItemDataBinding> MakeItemDataBinding(TcxCustomGridTableItem* item) override;
};
