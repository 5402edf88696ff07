#pragma once

#include "cxDBData.h"
#include "cxDBEdit.h"
#include "cxGridData.h"
#include "cxGridItemDataBinding.h"

class TcxGridItemDBDataBinding;

// What the field of a column says of its editor.
class TcxGridDBDefaultValuesProvider : public TcxCustomDBEditDefaultValuesProvider {
    Q_OBJECT

public:
    bool DataHasDisplayFormat(bool forEditing) const override;
};

// Joins a column with a field of the dataset, by its name.
class TcxGridItemDBDataBinding : public TcxGridItemDataBinding {
    Q_OBJECT
    Q_PROPERTY(QString FieldName READ FieldName WRITE SetFieldName)

public:
    using TcxGridItemDataBinding::Create;
    void Create(TcxCustomGridTableItem* item) override;
    void Assign(const TPersistent* source) override;

    const QString& FieldName() const;
    void SetFieldName(const QString& name);
    TField* Field() const; // null while it is bound to none

    QString DefaultCaptionText() const override;
    int DefaultItemWidth() const override;
    TAlignment DefaultAlignment() const override;
    TcxEditRepositoryItem* DefaultRepositoryItem() const override;
    TcxCustomEditDefaultValuesProvider* ValuesProvider() override;

private:
    TcxDBDataController& Data() const;

    Owned<TcxGridDBDefaultValuesProvider> Provider_;
};

// The records of a view are those of a dataset. In grid mode it holds only those around the ones that are
// seen: then the scroll bar tells the place in the dataset, and moving it moves the dataset's cursor.
class TcxGridDBDataController : public TcxGridDataOf<TcxDBDataController> {
    Q_OBJECT

public:
    using TcxGridDataOf::Create;
    void Create(TcxCustomGridTableView* view);

    Owned<TcxGridItemDataBinding> MakeItemDataBinding(TcxCustomGridTableItem* item) override;

    void RecheckBufferSize() override;
    bool ScrollRecords(bool forward) override;
    bool ScrollPage(bool forward) override;
    int ScrollPosition() const override;
    int ScrollRange() const override;
    bool SetScrollPosition(int position) override;
    bool IsAtBOF() const override;
    bool IsAtEOF() const override;
    std::optional<TVariant> ReadFilterProperty(const QString& name) const override;
    bool WriteFilterProperty(const QString& name, const TVariant& value) override;

    void DetailActiveChanged(bool active) override;
    const TField* FieldInEditor() const override;
    bool ItemEditorFitsField(int itemIndex) const override;
    int DefaultGridModeBufferCount() const override;
    void GridModeScrolled() override;

private:
    bool GridModeScrollingActive() const;

    mutable int LastPosition_ = 0; // while a record is inserted the thumb stays
    int CheckedBufferCount_ = 0;
};
