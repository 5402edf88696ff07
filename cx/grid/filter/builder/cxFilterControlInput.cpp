#include "cxCustomFilterControl.h"

#include "Forms.h"
#include "cxControlRoutines.h"

// Keys and mouse of a filter builder, and what they do to its parts.

// State

bool TcxCustomFilterControl::HasKeys() const {
    return Focused() || Choice_->Focused() || Editing_->HasFocus();
}

bool TcxCustomFilterControl::HotTrackAllowed() const {
    return Enabled() && (HotTrackOnUnfocused_ || HasKeys()) && LinkItemCount() > 0;
}

bool TcxCustomFilterControl::IsValueSelected(const TcxFilterHitInfo& value) const {
    if (value == Focused_ && Editing_->Edit()) // also while another window has the keys
        return true;
    return HotTrackAllowed() && ((value == Hot_ && !IsAnythingOpen()) || (value == Focused_ && HasKeys()));
}

void TcxCustomFilterControl::FocusPart(const TcxFilterHitInfo& part) {
    Focused_ = part;
    ScrollIntoView(part);
}

void TcxCustomFilterControl::FocusSwitched() {
    if (!ViewInfo_ || IsDestroying())
        return;
    WhileAlive(
        this, [&] { TcxControl::FocusSwitched(); },
        [&] {
            Hot_ = ViewInfo_->HitTest(ScreenToClient(GetMousePosition()));
            LayoutChanged();
        });
}

// Keys

// Without WantTabs Tab is left to the form.
void TcxCustomFilterControl::WMGetDlgCode(TMessage& message) {
    TcxControl::WMGetDlgCode(message);
    if (message.Key == VK_TAB && !WantTabs_ && !message.Shift.testFlag(ssCtrl))
        message.Result &= ~DLGC_WANTALLKEYS;
}

void TcxCustomFilterControl::KeyDown(int& key, TShiftState shift) {
    if (!WhileAlive(this, [&] { TcxControl::KeyDown(key, shift); }))
        return;
    if (key == VK_TAB) {
        key = 0;
        HandleTab(shift);
    } else {
        HandleKey(key, shift);
    }
}

void TcxCustomFilterControl::HandleTab(TShiftState shift) {
    const bool back = shift.testFlag(ssShift);
    if (WantTabs_ && !shift.testFlag(ssCtrl))
        FocusPart(back ? PriorPart(Rows_, Focused_, /*wrap*/ true)
                       : NextPart(Rows_, Focused_, /*wrap*/ true));
    else if (TForm* form = GetParentForm(this))
        form->SelectNext(this, !back, /*checkTabStop*/ true);
}

void TcxCustomFilterControl::HandleKey(int key, TShiftState shift) {
    const TShiftState modifiers = shift & (ssShift | ssAlt | ssCtrl);
    switch (key) {
    case VK_LEFT:
        return FocusPart(PriorPart(Rows_, Focused_, /*wrap*/ false));
    case VK_RIGHT:
        return FocusPart(NextPart(Rows_, Focused_, /*wrap*/ false));
    case VK_UP:
        return FocusPart(RowAbove(Rows_, Focused_, /*wrap*/ false));
    case VK_DOWN:
        return FocusPart(RowBelow(Rows_, Focused_, /*wrap*/ false));
    case VK_INSERT:
        if (!modifiers)
            AddCondition(Focused_.Row);
        return;
    case VK_DELETE:
        if (modifiers == ssCtrl)
            RemoveValueOrRow();
        return;
    }
}

void TcxCustomFilterControl::KeyPress(QChar& key) {
    if (!WhileAlive(this, [&] { TcxControl::KeyPress(key); }))
        return;
    if (key == '\r' || key == ' ') {
        key = QChar();
        ActOnFocusedPart();
    } else if (CanTypeValue() && key != '\t' && key != CharOf(VK_ESCAPE) && !key.isNull()) {
        const QChar typed = std::exchange(key, QChar());
        Editing_->OpenByKey(typed);
    }
}

bool TcxCustomFilterControl::CanTypeValue() const {
    return Focused_.Part == fhpValue && LinkItemCount() > 0;
}

void TcxCustomFilterControl::WMImeComposition(TMessage& message) {
    if (!message.Text.isEmpty() && CanTypeValue())
        Editing_->Open();
}

// Mouse

void TcxCustomFilterControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard gone(this);
    TcxControl::MouseDown(button, shift, x, y);
    if (gone.Fired() || button != mbLeft || !Focused() || IsAnythingOpen() || LinkItemCount() == 0)
        return;
    Hot_ = ViewInfo_->HitTest({x, y});
    if (Hot_.Part == fhpNone)
        return;
    FocusPart(Hot_);
    if (gone.Fired())
        return;
    SetMouseCapture(false); // whatever opens gets the mouse
    if (Focused_.Part == fhpValue)
        Editing_->OpenByMouse(shift, {x, y});
    else
        ActOnFocusedPart();
}

void TcxCustomFilterControl::MouseMove(TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::MouseMove(shift, x, y); },
        [&] {
            WatchMouse();
            SetHotPart(IsAnythingOpen() ? TcxFilterHitInfo() : ViewInfo_->HitTest({x, y}));
        });
}

TCursor TcxCustomFilterControl::CursorAt(int x, int y) const {
    const bool canPress = HotTrackAllowed() && ViewInfo_->HitTest({x, y}).Part != fhpNone;
    return canPress ? crHandPoint : TcxControl::CursorAt(x, y);
}

void TcxCustomFilterControl::SetHotPart(const TcxFilterHitInfo& part) {
    const TcxFilterHitInfo old = std::exchange(Hot_, part);
    if (old == part)
        return;
    ViewInfo_->UpdateRow(old.Row);
    if (part.Row != old.Row)
        ViewInfo_->UpdateRow(part.Row);
    ViewInfo_->UpdateAddButton();
}

void TcxCustomFilterControl::WatchMouse() {
    StartMouseLeaveWatch(this, GetAreaRect(), this);
}

void TcxCustomFilterControl::PointerEntered(TControl* control) {
    WhileAlive(
        this, [&] { TcxControl::PointerEntered(control); }, [&] { WatchMouse(); });
}

void TcxCustomFilterControl::PointerLeft(TControl* control) {
    StopMouseLeaveWatch(this);
    SetHotPart({});
    TcxControl::PointerLeft(control);
}

// The parts

void TcxCustomFilterControl::ActOnFocusedPart() {
    if (LinkItemCount() == 0)
        return;
    switch (Focused_.Part) {
    case fhpRowButton:
        return OpenRowMenu();
    case fhpBoolOperator:
        return ChooseBoolOperator();
    case fhpItem:
        return ChooseItem();
    case fhpOperator:
        return ChooseOperator();
    case fhpValue:
        return Editing_->Open();
    case fhpAddCondition:
        return AddCondition(nullptr);
    case fhpAddValue:
        return AddValue();
    case fhpNone:
        return;
    }
}

void TcxCustomFilterControl::AddMenuItem(const TcxResourceString& caption, std::function<void()> act) {
    auto* item = New<TMenuItem>(RowMenu_.get());
    item->SetCaption(ResolveResourceString(caption));
    if (act)
        item->OnClick = [act](QObject*) { act(); };
    RowMenu_->Items()->Add(item);
}

void TcxCustomFilterControl::OpenRowMenu() {
    const bool isRoot = !Focused_.Row->Parent();
    RowMenu_ = NewOwned<TPopupMenu>(nullptr);
    RowMenu_->PopupComponent = this;
    AddMenuItem({u"Add &Condition"}, [this] { AddCondition(Focused_.Row); });
    AddMenuItem({u"Add &Group"}, [this] { AddGroup(); });
    if (Rows_.size() > 1) {
        AddMenuItem({u"-"});
        if (isRoot)
            AddMenuItem({u"Clear &All"}, [this] { Clear(); });
        else
            AddMenuItem({u"&Remove Row"}, [this] { RemoveRow(); });
    }
    ScrollIntoView(Focused_);
    const TRect button = ViewInfo_->PartRect(Focused_);
    const TPoint place = ClientToScreen({button.Left, button.Bottom});
    const TcxHeldValue<bool> open(this, MenuOpen_, true);
    RowMenu_->Popup(place.X, place.Y);
}

void TcxCustomFilterControl::OpenChoiceList(TcxFilterFont font, const TcxFilterChoices& choices, int current,
                                            TcxFilterChoiceList::TAnswer answer) {
    if (choices.empty())
        return;
    Hot_ = {};
    ScrollIntoView(Focused_);
    Choice_->Open(ViewInfo_->PartRect(Focused_), *PartFont(font), choices, current,
                  [this, answer = std::move(answer)](int number) {
                      answer(number);
                      ScrollIntoView(Focused_);
                  });
}

void TcxCustomFilterControl::ChooseBoolOperator() {
    TcxFilterChoices choices;
    for (const TcxFilterJoinKind kind : {fjkAnd, fjkOr, fjkNotAnd, fjkNotOr})
        choices.push_back({BoolOperatorCaption(kind), kind});
    TcxFilterGroup* group = Focused_.Row->AsGroup();
    OpenChoiceList(ffBoolOperator, choices, group->JoinKind,
                   [group](int kind) { group->JoinKind = TcxFilterJoinKind(kind); });
}

void TcxCustomFilterControl::FillItemList(TcxFilterChoices& items) const {
    const IcxFilterControl& link = *GetLinkInterface();
    for (int i = 0; i < link.GetItemCount(); ++i)
        if (const auto* properties = link.GetItemProperties(i);
            properties && properties->SupportedFeatures() & efFiltering)
            items.push_back({link.GetItemCaption(i), i});
}

// Another item is another kind of value: operator and values begin anew.
void TcxCustomFilterControl::ChooseItem() {
    TcxFilterChoices items;
    FillItemList(items);
    TcxFilterCondition* condition = Focused_.Row->AsCondition();
    const int current = FindItemIndex(condition->Item);
    OpenChoiceList(ffItem, items, current, [this, condition, current](int index) {
        if (index != current)
            SetItem(*condition, index);
        Focused_ = {fhpOperator, condition};
    });
}

void TcxCustomFilterControl::FillOperatorList(TcxFilterChoices& operators) const {
    TcxConditionOperatorSet supported = Focused_.Row->AsCondition()->Editing->Operators;
    AdjustSupportedOperators(supported);
    for (int i = copEqual; i < ConditionOperatorCount; ++i)
        if (supported[size_t(i)])
            operators.push_back({OperatorDisplayName(TcxConditionOperator(i)), i});
}

void TcxCustomFilterControl::ChooseOperator() {
    TcxFilterCondition* condition = Focused_.Row->AsCondition();
    FitEditing(*condition);
    TcxFilterChoices operators;
    FillOperatorList(operators);
    OpenChoiceList(ffCondition, operators, condition->Operator, [this, condition](int op) {
        if (IsLikeOperator(condition->Operator) && !IsLikeOperator(TcxConditionOperator(op)))
            for (auto& [value, text] : condition->Values)
                if (VarIsStr(value))
                    value = text = WithoutWildcards(value.ToText(), *Criteria_);
        condition->ChangeOperator(TcxConditionOperator(op));
        if (condition->HasValues())
            Focused_ = {fhpValue, condition, 0};
    });
}
