#pragma once

#include "cxBlobEdit.h"
#include "cxButtonEdit.h"
#include "cxCalcEdit.h"
#include "cxCheckBox.h"
#include "cxComboBox.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxEditRepository.h"
#include "cxHyperLinkEdit.h"
#include "cxImage.h"
#include "cxImageComboBox.h"
#include "cxMRUEdit.h"
#include "cxMemo.h"
#include "cxPopupEdit.h"
#include "cxRadioGroup.h"
#include "cxSpinEdit.h"
#include "cxTimeEdit.h"

// The items of repositories, one class for each kind of editors, so that forms can keep them by name.

template <class TProperties>
class TcxEditRepositoryItemOf : public TcxEditRepositoryItem {
public:
    ClassOf<TcxCustomEditProperties> ItemPropertiesClass() const override {
        return ClassOf<TcxCustomEditProperties>::Of<TProperties>();
    }
    TProperties* Properties() const { return static_cast<TProperties*>(TcxEditRepositoryItem::Properties()); }
};

class TcxEditRepositoryTextItem : public TcxEditRepositoryItemOf<TcxTextEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryTextItem() = default;
};

class TcxEditRepositoryButtonItem : public TcxEditRepositoryItemOf<TcxButtonEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryButtonItem() = default;
};

class TcxEditRepositoryImageItem : public TcxEditRepositoryItemOf<TcxImageProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryImageItem() = default;
};

class TcxEditRepositoryBlobItem : public TcxEditRepositoryItemOf<TcxBlobEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryBlobItem() = default;
};

class TcxEditRepositoryComboBoxItem : public TcxEditRepositoryItemOf<TcxComboBoxProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryComboBoxItem() = default;
};

class TcxEditRepositoryMaskItem : public TcxEditRepositoryItemOf<TcxMaskEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryMaskItem() = default;
};

class TcxEditRepositoryPopupItem : public TcxEditRepositoryItemOf<TcxPopupEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryPopupItem() = default;
};

class TcxEditRepositoryCalcItem : public TcxEditRepositoryItemOf<TcxCalcEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryCalcItem() = default;
};

class TcxEditRepositoryDateItem : public TcxEditRepositoryItemOf<TcxDateEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryDateItem() = default;
};

class TcxEditRepositoryCurrencyItem : public TcxEditRepositoryItemOf<TcxCurrencyEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryCurrencyItem() = default;
};

class TcxEditRepositorySpinItem : public TcxEditRepositoryItemOf<TcxSpinEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositorySpinItem() = default;
};

class TcxEditRepositoryMemoItem : public TcxEditRepositoryItemOf<TcxMemoProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryMemoItem() = default;
};

class TcxEditRepositoryImageComboBoxItem : public TcxEditRepositoryItemOf<TcxImageComboBoxProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryImageComboBoxItem() = default;
};

class TcxEditRepositoryCheckBoxItem : public TcxEditRepositoryItemOf<TcxCheckBoxProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryCheckBoxItem() = default;
};

class TcxEditRepositoryTimeItem : public TcxEditRepositoryItemOf<TcxTimeEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryTimeItem() = default;
};

class TcxEditRepositoryMRUItem : public TcxEditRepositoryItemOf<TcxMRUEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryMRUItem() = default;
};

class TcxEditRepositoryHyperLinkItem : public TcxEditRepositoryItemOf<TcxHyperLinkEditProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryHyperLinkItem() = default;
};

class TcxEditRepositoryRadioGroupItem : public TcxEditRepositoryItemOf<TcxRadioGroupProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryRadioGroupItem() = default;
};
