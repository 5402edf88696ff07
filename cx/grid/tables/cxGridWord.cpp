#include "cxGridWord.h"

#include "Hooks.h"

TcxGridWord& TcxGridWord::OfUser() {
    static TcxGridWord word;
    return word;
}

void TcxGridWord::Begin(TcxCustomGridTableView& view, qint64 record) {
    Await(view, record);
    IsBegun_ = true;
}

void TcxGridWord::Await(TcxCustomGridTableView& view, qint64 record) {
    WatchUser();
    *this = {};
    View_ = &view;
    RecordId_ = record;
}

void TcxGridWord::EndIn(const TcxCustomGridTableView& view) {
    if (IsFor(view))
        *this = {};
}

// Hooks also see the keys and presses that no grid gets. A command key that works in the editor, as an arrow
// does, begins the word again there.
void TcxGridWord::WatchUser() {
    static const auto isInEditor = [](HWND window) {
        const TcxCustomGridTableView* view = OfUser().View_;
        const TcxCustomEdit* edit = view ? view->Controller().Editing().Edit() : nullptr;
        return edit && edit->ContainsControl(FindControl(window));
    };
    static const auto seeMouse = [](HWND window, const TMessage& message) {
        if (IsMousePress(message.Msg) && !isInEditor(window))
            OfUser() = {};
        return false;
    };
    static const auto seeKey = [](HWND, const TMessage& message) {
        if (message.Msg >= CN_KEYDOWN && IsCommandKey(message.Key, message.Shift))
            OfUser() = {};
        return false;
    };
    [[maybe_unused]] static const int hooks[] = {SetHook(THookPoint::BeforeMouse, seeMouse),
                                                 SetHook(THookPoint::BeforeWindow, seeKey)};
}

// A new record that has been begun since then gets the rest.
bool TcxGridWord::IsLostFor(const TcxCustomGridTableView& view) const {
    const TcxCustomDataController& data = *view.DataController();
    return IsFor(view) && !data.Provider().HasRecordWithId(RecordId_) &&
           !data.Editing().EditStateFlags().testFlag(esInserting);
}

void TcxGridWord::FocusLedAwayFrom(const TcxCustomGridTableView& view) {
    if (View_ == &view && !view.DataController()->Provider().HasRecordWithId(RecordId_))
        RecordId_ = GoneRecord;
}

void TcxGridWord::RecordRenumbered(const TcxCustomGridTableView& view, qint64 old, qint64 now) {
    if (View_ == &view && RecordId_ == old)
        RecordId_ = now;
}
