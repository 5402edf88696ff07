#pragma once

#include "cxFilterChoiceList.h"
#include "cxFilterControl.h"
#include "cxFilterControlCriteria.h"
#include "cxFilterControlViewInfo.h"
#include "cxFilterValueEditing.h"

#include "Menus.h"

#include <array>

// The texts that have fonts of their own.
enum TcxFilterFont { ffBoolOperator, ffItem, ffCondition, ffValue };
inline constexpr int FilterFontCount = ffValue + 1;

// Lets the user build a filter: a tree of conditions, each in a row of its own, whose parts he changes in
// place. The rows hold the filter; the criteria are only used to read and write it.
//
//   cxCustomFilterControl.cpp    life, looks, scrolling
//   cxFilterControlRows.cpp      rows, criteria and files
//   cxFilterControlInput.cpp     keys, mouse, and what they do to the parts
class TcxCustomFilterControl : public TcxControl,
                               public IcxMouseTrackingCaller,
                               public IcxFormatControllerListener {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    void Loaded() override;

    // What there is to filter by; null without a link
    virtual IcxFilterControl* GetLinkInterface() const { return nullptr; }
    int LinkItemCount() const;
    int FindItemIndex(const TcxFilterItemLink& item) const; // -1: it has gone
    QString ItemCaption(const TcxFilterItemLink& item) const;
    const TcxCustomEditProperties& ItemProperties(const TcxFilterItemLink& item) const;
    // Whether its column has still the editor and the type that it had, which come with the data.
    bool EditingFitsItem(const TcxFilterCondition& condition) const;
    void FitEditing(TcxFilterCondition& condition) const; // raises when the column has gone
    const TcxCustomEditProperties& DefaultEditProperties() const { return *DefaultProperties_; }
    const TcxFilterCriteria& Criteria() const { return *Criteria_; }

    // The filter. What an open editor holds is taken first; all of these raise when something can't be taken,
    // and then nothing has changed.
    void ApplyFilter() { ApplyFilterToLink(); }
    QString GetFilterCaption();
    QString GetFilterExpression();
    void LoadFromFile(const QString& fileName);
    void LoadFromStream(TStream& stream);
    void SaveToFile(const QString& fileName);
    void SaveToStream(TStream& stream);

    // Rows, each group before what it holds
    const TcxFilterRows& Rows() const { return Rows_; }
    void AddCondition(TcxFilterRow* row); // to the group that the row is or lies in; null: the last row
    void AddGroup();                      // these four: at the focused part
    void AddValue();
    void RemoveRow();
    void RemoveValueOrRow();
    virtual void Clear();
    void BeginUpdate() { ++LockCount_; }
    void EndUpdate();

    // The part with the focus, and the one under the mouse
    const TcxFilterHitInfo& FocusedPart() const { return Focused_; }
    void FocusPart(const TcxFilterHitInfo& part); // and scrolls to it
    const TcxFilterHitInfo& HotPart() const { return Hot_; }
    bool IsValueSelected(const TcxFilterHitInfo& value) const; // it shows that it can be edited
    bool HotTrackAllowed() const;
    bool HasKeys() const; // or its open editor or list has them
    bool IsAnythingOpen() const { return MenuOpen_ || Choice_->IsOpen() || Editing_->Edit(); }
    void HandleKey(int key, TShiftState shift);
    void HandleTab(TShiftState shift);

    // Looks
    TFont* PartFont(TcxFilterFont font) const { return Fonts_[font].get(); }
    bool FontIsDefault(TcxFilterFont font) const; // like the control's, in its own colour and style
    bool HotTrackOnUnfocused() const { return HotTrackOnUnfocused_; }
    void SetHotTrackOnUnfocused(bool value);
    const QString& NullString() const { return NullString_; }
    void SetNullString(const QString& text);
    bool ShowLevelLines() const { return ShowLevelLines_; }
    void SetShowLevelLines(bool value);
    bool WantTabs() const { return WantTabs_; } // Tab goes from part to part; else it leaves the control
    void SetWantTabs(bool value);
    int TopRow() const { return TopRow_; }
    int LeftPos() const { return LeftPos_; }
    const TcxFilterControlViewInfo& ViewInfo() const { return *ViewInfo_; }
    void LayoutChanged();

    TNotifyEvent OnApplyFilter;

    int FrameThickness() const override { return PainterClass()->FrameSize(); }
    void GeometryChanged() override { LayoutChanged(); }
    void FocusSwitched() override;
    void SetEnabled(bool enabled) override;
    void SetParent(TWinControl* parent) override;
    void MouseLeft() override { PointerLeft(nullptr); }
    void FormatChanged() override { LayoutChanged(); }

protected:
    void Destroy() override;

    // What a descendant may offer differently
    virtual void ApplyFilterToLink();
    virtual void FillItemList(TcxFilterChoices& items) const;
    virtual void FillOperatorList(TcxFilterChoices& operators) const;
    virtual void AdjustSupportedOperators(TcxConditionOperatorSet& operators) const;

    void RefreshFromLink(); // shows the filter of the link

    void Paint() override;
    void HandleCreated() override;
    void LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) override;
    void AfterFontChange() override;
    void AfterColorChange() override;
    void FillScrollBarData() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;
    bool ScrollsByPixels(TScrollBarKind kind) const override { return kind == sbHorizontal; }
    void PointerEntered(TControl* control) override;
    void PointerLeft(TControl* control) override;
    TCursor CursorAt(int x, int y) const override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMImeComposition(TMessage& message) override;
    void WMImeRequest(TMessage& message) override { message.Result = CanTypeValue(); }

private:
    static QString EmptyText();
    bool CanTypeValue() const; // where the focus is

    // Rows
    std::unique_ptr<TcxFilterGroup> TreeOfCriteria() const;
    std::unique_ptr<TcxFilterGroup> ReadTree(TStream& stream);
    void RowsToCriteria();
    bool CloseWhatIsOpen();
    void ReplaceTree(std::unique_ptr<TcxFilterGroup> root);
    void ListRows();
    void PrepareEditing(TcxFilterCondition& condition) const;
    void SetItem(TcxFilterCondition& condition, int index) const;
    std::unique_ptr<TcxFilterCondition> NewCondition() const;
    void AddRow(TcxFilterRow* place, std::unique_ptr<TcxFilterRow> row);

    // Places
    void KeepContentInView();
    void ScrollIntoView(const TcxFilterHitInfo& part);
    void SetHotPart(const TcxFilterHitInfo& part);
    void WatchMouse();

    // What a press or Enter does to the focused part
    void ActOnFocusedPart();
    void OpenRowMenu();
    void AddMenuItem(const TcxResourceString& caption, std::function<void()> act = {});
    void ChooseBoolOperator();
    void ChooseItem();
    void ChooseOperator();
    void OpenChoiceList(TcxFilterFont font, const TcxFilterChoices& choices, int current,
                        TcxFilterChoiceList::TAnswer answer);

    Owned<TcxFilterControlCriteria> Criteria_;
    Owned<TcxCustomEditProperties> DefaultProperties_; // for values that are Null
    std::array<Owned<TFont>, FilterFontCount> Fonts_;
    std::unique_ptr<TcxFilterGroup> Root_;
    TcxFilterRows Rows_;
    std::unique_ptr<TcxFilterControlViewInfo> ViewInfo_;
    std::unique_ptr<TcxFilterChoiceList> Choice_;
    std::unique_ptr<TcxFilterValueEditing> Editing_;
    Owned<TPopupMenu> RowMenu_;
    bool MenuOpen_ = false;

    TcxFilterHitInfo Focused_;
    TcxFilterHitInfo Hot_;
    int TopRow_ = 0;
    int LeftPos_ = 0;
    int LockCount_ = 0;
    bool HotTrackOnUnfocused_ = true;
    QString NullString_;
    bool ShowLevelLines_ = true;
    bool WantTabs_ = false;
};

// The filter builder for forms: it filters what its link component shows.
class TcxFilterControl : public TcxCustomFilterControl, public IcxFilterLinkAcceptor {
    Q_OBJECT
    Q_PROPERTY(TFont* FontBoolOperator READ FontBoolOperator WRITE SetFontBoolOperator)
    Q_PROPERTY(TFont* FontItem READ FontItem WRITE SetFontItem)
    Q_PROPERTY(TFont* FontCondition READ FontCondition WRITE SetFontCondition)
    Q_PROPERTY(TFont* FontValue READ FontValue WRITE SetFontValue)
    Q_PROPERTY(bool HotTrackOnUnfocused READ HotTrackOnUnfocused WRITE SetHotTrackOnUnfocused)
    Q_PROPERTY(TComponent* LinkComponent READ LinkComponent WRITE SetLinkComponent)
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(QString NullString READ NullString WRITE SetNullString)
    Q_PROPERTY(bool ShowLevelLines READ ShowLevelLines WRITE SetShowLevelLines)
    Q_PROPERTY(bool TabStop READ TabStop WRITE SetTabStop)
    Q_PROPERTY(bool WantTabs READ WantTabs WRITE SetWantTabs)
    Q_PROPERTY(TNotifyEvent OnApplyFilter MEMBER OnApplyFilter)

public:
    Q_INVOKABLE TcxFilterControl() = default;

    TFont* FontBoolOperator() const { return PartFont(ffBoolOperator); }
    void SetFontBoolOperator(const TFont* font) { PartFont(ffBoolOperator)->Assign(font); }
    TFont* FontItem() const { return PartFont(ffItem); }
    void SetFontItem(const TFont* font) { PartFont(ffItem)->Assign(font); }
    TFont* FontCondition() const { return PartFont(ffCondition); }
    void SetFontCondition(const TFont* font) { PartFont(ffCondition)->Assign(font); }
    TFont* FontValue() const { return PartFont(ffValue); }
    void SetFontValue(const TFont* font) { PartFont(ffValue)->Assign(font); }
    bool StoresProperty(const QByteArray& name) const override;

    TComponent* LinkComponent() const { return LinkComponent_; }
    void SetLinkComponent(TComponent* component); // one that offers nothing to filter by changes nothing
    void AcceptLink(TComponent* component) override { SetLinkComponent(component); }
    IcxFilterControl* GetLinkInterface() const override { return Link_; }

    void Loaded() override;

protected:
    void Notification(TComponent* component, TOperation operation) override;

private:
    TComponent* LinkComponent_ = nullptr;
    IcxFilterControl* Link_ = nullptr;
};
