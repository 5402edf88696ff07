#pragma once

#include "ListBoxes.h"
#include "cxDropDownEditProperties.h"
#include "cxGraphics.h"

namespace cxComboBoxes {
Q_NAMESPACE

enum TcxEditDropDownListStyle {
    lsEditFixedList, // typing completes the items, and nothing else can be typed
    lsEditList,      // any text
    lsFixedList,     // no text: an item is chosen
};
Q_ENUM_NS(TcxEditDropDownListStyle)
} // namespace cxComboBoxes
using namespace cxComboBoxes;

// The first argument is the combo box.
using TcxEditDrawItemEvent = TEvent<QObject*, TcxCanvas&, int, const TRect&, ListBoxes::TOwnerDrawState>;
using TcxEditMeasureItemEvent = TEvent<QObject*, int, TcxCanvas&, int&>;

class TcxCustomComboBoxProperties : public TcxCustomDropDownEditProperties {
    Q_OBJECT
    Q_PROPERTY(bool DropDownAutoWidth MEMBER PopupAutoSize)
    Q_PROPERTY(cxComboBoxes::TcxEditDropDownListStyle DropDownListStyle READ DropDownListStyle WRITE
                   SetDropDownListStyle)
    Q_PROPERTY(int DropDownRows READ DropDownRows WRITE SetDropDownRows)
    Q_PROPERTY(bool DropDownSizeable READ PopupSizeable WRITE SetPopupSizeable)
    Q_PROPERTY(int DropDownWidth READ PopupWidth WRITE SetPopupWidth)
    Q_PROPERTY(int ItemHeight READ ItemHeight WRITE SetItemHeight)
    Q_PROPERTY(bool Revertable MEMBER Revertable)
    Q_PROPERTY(TcxEditDrawItemEvent OnDrawItem MEMBER OnDrawItem)
    Q_PROPERTY(TcxEditMeasureItemEvent OnMeasureItem MEMBER OnMeasureItem)

public:
    TcxEditDropDownListStyle DropDownListStyle() const { return DropDownListStyle_; }
    void SetDropDownListStyle(TcxEditDropDownListStyle style) { Store(DropDownListStyle_, style); }
    int DropDownRows() const { return DropDownRows_; } // that are shown at most
    void SetDropDownRows(int rows);                    // below 1: ignored
    int ItemHeight() const { return ItemHeight_; }     // 0: the font's
    void SetItemHeight(int height) { Store(ItemHeight_, height); }
    bool Revertable = false; // a double click steps to the next item

    TcxEditDrawItemEvent OnDrawItem;
    TcxEditMeasureItemEvent OnMeasureItem;

    TcxTextEditingMode TextEditingMode() const override;
    int DropDownRowCount() const override { return DropDownRows_; }
    bool DropsDownOnClick() const override { return DropDownListStyle_ == lsFixedList; }
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;

private:
    TcxEditDropDownListStyle DropDownListStyle_ = lsEditList;
    int DropDownRows_ = 8;
    int ItemHeight_ = 0;
};

class TcxComboBoxProperties : public TcxCustomComboBoxProperties {
    Q_OBJECT
    Q_PROPERTY(TStrings* Items READ LookupItems WRITE SetLookupItems)
    Q_PROPERTY(bool Sorted READ LookupItemsSorted WRITE SetLookupItemsSorted)

public:
    Q_INVOKABLE TcxComboBoxProperties() = default;

    TStrings* Items() const { return LookupItems(); }
    bool StoresProperty(const QByteArray& name) const override;
};
