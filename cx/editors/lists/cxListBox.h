#pragma once

#include "cxDataBinding.h"
#include "cxInnerListBox.h"

using TcxListBoxDrawItemEvent = TEvent<QObject*, TcxCanvas&, int, const TRect&, ListBoxes::TOwnerDrawState>;
using TcxListBoxMeasureItemEvent = TMeasureItemEvent;

// A list box with the frame and the scroll bars of the editors. Its selected item can stand for a value that
// is stored elsewhere.
class TcxListBox : public TcxContainer {
    Q_OBJECT
    Q_PROPERTY(bool AutoComplete READ AutoComplete WRITE SetAutoComplete)
    Q_PROPERTY(int Columns READ Columns WRITE SetColumns)
    Q_PROPERTY(bool ExtendedSelect READ ExtendedSelect WRITE SetExtendedSelect)
    Q_PROPERTY(bool IntegralHeight READ IntegralHeight WRITE SetIntegralHeight)
    Q_PROPERTY(ListBoxes::TListBoxStyle ListStyle READ ListStyle WRITE SetListStyle)
    Q_PROPERTY(int ItemHeight READ ItemHeight WRITE SetItemHeight)
    Q_PROPERTY(bool MultiSelect READ MultiSelect WRITE SetMultiSelect)
    Q_PROPERTY(int ScrollWidth READ ScrollWidth WRITE SetScrollWidth)
    Q_PROPERTY(bool Sorted READ Sorted WRITE SetSorted)
    Q_PROPERTY(int TabWidth READ TabWidth WRITE SetTabWidth)
    Q_PROPERTY(TcxContainerStyle* Style READ Style WRITE SetStyle)
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(TListDataEvent OnData READ OnData WRITE SetOnData)
    Q_PROPERTY(TListDataFindEvent OnDataFind READ OnDataFind WRITE SetOnDataFind)
    Q_PROPERTY(TListDataObjectEvent OnDataObject READ OnDataObject WRITE SetOnDataObject)
    Q_PROPERTY(TcxListBoxDrawItemEvent OnDrawItem MEMBER OnDrawItem)
    Q_PROPERTY(TcxListBoxMeasureItemEvent OnMeasureItem MEMBER OnMeasureItem)

public:
    Q_INVOKABLE TcxListBox() = default;
    void Create(TComponent* owner) override;

    TcxCustomInnerListBox* InnerListBox() const {
        return static_cast<TcxCustomInnerListBox*>(InnerControl());
    }
    TcxCustomDataBinding& DataBinding() const { return *DataBinding_; }

    // The list
    TStrings* Items() const { return InnerListBox()->Items(); }
    void SetItems(const TStrings* items);
    int Count() const { return InnerListBox()->Count(); }
    void SetCount(int count) { InnerListBox()->SetCount(count); }
    void Clear() { InnerListBox()->Clear(); }
    int ItemIndex() const { return InnerListBox()->ItemIndex(); }
    void SelectIndex(int index) { InnerListBox()->SetItemIndex(index); }
    int ItemAtPoint(TPoint point, bool existing) const;

    bool AutoComplete() const { return InnerListBox()->AutoComplete; }
    void SetAutoComplete(bool autoComplete) { InnerListBox()->AutoComplete = autoComplete; }
    int Columns() const { return InnerListBox()->Columns(); }
    void SetColumns(int columns) { InnerListBox()->SetColumns(columns); }
    bool ExtendedSelect() const { return InnerListBox()->ExtendedSelect; }
    void SetExtendedSelect(bool extended) { InnerListBox()->ExtendedSelect = extended; }
    void SetAutoSize(bool) override {}                      // it scrolls its items
    bool IntegralHeight() const { return IntegralHeight_; } // no item is cut off at the bottom
    void SetIntegralHeight(bool integralHeight);
    int ItemHeight() const { return InnerListBox()->ItemHeight(); }
    void SetItemHeight(int height);
    TListBoxStyle ListStyle() const { return InnerListBox()->Style(); }
    void SetListStyle(TListBoxStyle style);
    bool MultiSelect() const { return InnerListBox()->MultiSelect(); }
    void SetMultiSelect(bool multiSelect) { InnerListBox()->SetMultiSelect(multiSelect); }
    int ScrollWidth() const { return InnerListBox()->ScrollWidth(); }
    void SetScrollWidth(int width);
    bool Sorted() const { return InnerListBox()->Sorted(); }
    void SetSorted(bool sorted) { InnerListBox()->SetSorted(sorted); }
    int TabWidth() const { return TabWidth_; } // in quarters of a character; 0: tabs are no columns
    void SetTabWidth(int width);

    TListDataEvent OnData() const { return InnerListBox()->OnData; }
    void SetOnData(const TListDataEvent& event) { InnerListBox()->OnData = event; }
    TListDataFindEvent OnDataFind() const { return InnerListBox()->OnDataFind; }
    void SetOnDataFind(const TListDataFindEvent& event) { InnerListBox()->OnDataFind = event; }
    TListDataObjectEvent OnDataObject() const { return InnerListBox()->OnDataObject; }
    void SetOnDataObject(const TListDataObjectEvent& event) { InnerListBox()->OnDataObject = event; }
    TcxListBoxDrawItemEvent OnDrawItem; // for the styles that let the owner draw
    TcxListBoxMeasureItemEvent OnMeasureItem;

    bool StoresProperty(const QByteArray& name) const override;
    void MeasureItem(int index, int& height) const;

    // False: the list draws it itself.
    virtual bool DrawItemByEvent(TcxCanvas& canvas, int index, const TRect& rect, TOwnerDrawState state);

    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void Loaded() override;

protected:
    void Destroy() override;

    virtual TcxCustomInnerListBox* CreateInnerListBox();
    virtual Owned<TcxCustomDataBinding> CreateDataBinding();

    void BoundDataChanged() override;
    void StoreBoundValue() override;
    bool OwnsInnerControl(const TControl* control) const override;
    bool CanResize(int& width, int& height) override;
    void PlaceInnerControl() override;
    void AfterFontChange() override;
    void DoExit() override;

private:
    int AdjustIntegralHeight(int height) const;
    bool FitsWholeItems() const;

    Owned<TcxCustomDataBinding> DataBinding_;
    bool IntegralHeight_ = false;
    int TabWidth_ = 0;
    bool Leaving_ = false;
};
