#include "cxGridTyping.h"

#include "Hooks.h"

TcxGridTyping& TcxGridTyping::OfUser() {
    static TcxGridTyping typing;
    return typing;
}

void TcxGridTyping::Begin(TcxCustomGridTableView& view, std::optional<qint64> record) {
    WatchUser();
    *this = {};
    View_ = &view;
    RecordId_ = record;
    HasBegun_ = true;
}

void TcxGridTyping::Await(TcxCustomGridTableView& view, qint64 record) {
    Begin(view, record);
    HasBegun_ = false;
}

void TcxGridTyping::EndIn(const TcxCustomGridTableView& view) {
    if (IsIn(view))
        *this = {};
}

// Hooks also see the keys and presses that no grid gets. A command key that works in the editor, as an arrow
// does, begins a text there again. Buttons act on the release, when a new record may have been seen again.
void TcxGridTyping::WatchUser() {
    static const auto isInEditor = [](HWND window) {
        const TcxCustomGridTableView* view = OfUser().View_;
        const TcxCustomEdit* edit = view ? view->Controller().Editing().Edit() : nullptr;
        return edit && edit->ContainsControl(FindControl(window));
    };
    // Whatever that does, an empty new record that is seen afterwards awaits the next letter again.
    static const auto endTyping = [] {
        if (const TcxCustomGridTableView* view = OfUser().View_; view && view->Site())
            view->Site()->Invalidate();
        OfUser() = {};
    };
    static const auto seeMouse = [](HWND window, const TMessage& message) {
        if ((IsMousePress(message.Msg) || message.Msg == WM_LBUTTONUP) && !isInEditor(window))
            endTyping();
        return false;
    };
    static const auto seeKey = [](HWND, const TMessage& message) {
        if (message.Msg >= CN_KEYDOWN && IsCommandKey(message.Key, message.Shift))
            endTyping();
        return false;
    };
    [[maybe_unused]] static const int hooks[] = {SetHook(THookPoint::BeforeMouse, seeMouse),
                                                 SetHook(THookPoint::BeforeWindow, seeKey)};
}

// A new record that has been begun since then gets the rest.
bool TcxGridTyping::HasLostRecordIn(const TcxCustomGridTableView& view) const {
    const TcxCustomDataController& data = *view.DataController();
    return IsIn(view) && !(RecordId_ && data.Provider().HasRecordWithId(*RecordId_)) &&
           !data.Editing().EditStateFlags().testFlag(esInserting);
}

// Another record may get the number of one that has gone.
void TcxGridTyping::FocusLeftRecord(const TcxCustomGridTableView& view) {
    if (IsIn(view) && RecordId_ && !view.DataController()->Provider().HasRecordWithId(*RecordId_))
        RecordId_.reset();
}

void TcxGridTyping::RecordRenumbered(const TcxCustomGridTableView& view, qint64 old, qint64 now) {
    if (IsIn(view) && RecordId_ == old)
        RecordId_ = now;
}
