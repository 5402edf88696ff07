#include "DataLinks.h"

#include "DataSets.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "TableRows.h"

void TellLinks(const TPersistent* teller, const std::function<TDataLinks()>& links,
               const std::function<void(TDataLink&)>& tell) {
    const DestroyGuard gone(teller);
    std::exception_ptr error;
    for (TDataLink* link : links()) {
        if (gone.Fired())
            break;
        const auto left = links();
        if (std::find(left.begin(), left.end(), link) == left.end())
            continue;
        try {
            tell(*link);
        } catch (...) {
            if (!error)
                error = std::current_exception();
        }
    }
    if (error)
        std::rethrow_exception(error);
}

bool TDataSource::SaveEdited(TDataSet* dataSet) {
    const bool isEdited = !Links_.empty() && dataSet && dataSet->IsEditing();
    return !isEdited || WhileAlive(this, [=] { dataSet->CheckBrowseMode(); });
}

// Edits in the old and the new dataset are saved first, as the controls then read everything anew.
void TDataSource::SetDataSet(TDataSet* dataSet) {
    const QPointer<TDataSet> next = dataSet;
    if (next == DataSet_ || !SaveEdited(DataSet_) || !SaveEdited(next))
        return;
    if (DataSet_)
        std::erase(DataSet_->Sources_, this);
    DataSet_ = next;
    if (DataSet_)
        DataSet_->Sources_.push_back(this); // until Destroy
    TellLinks(
        this, [this] { return Links_; }, [](TDataLink& link) { link.HearAnew(); });
}

void TDataSource::Destroy() {
    while (!Links_.empty())
        DespiteErrors([this] { Links_.back()->SetDataSource(nullptr); });
    SetDataSet(nullptr);
    TComponent::Destroy();
}

TDataLink::~TDataLink() {
    if (Source_)
        Source_->Links_.removeOne(this);
}

void TDataLink::SetDataSource(TDataSource* source) {
    if (source == Source_)
        return;
    if (Source_)
        Source_->Links_.removeOne(this);
    Source_ = source;
    if (Source_)
        Source_->Links_.push_back(this);
    Top_ = 0;
    HearAnew();
}

bool TDataLink::Active() const {
    return DataSet() && DataSet()->Active() && !DataSet()->IsBeingFreed();
}

// A handler may free the link.
bool TDataLink::Edit() {
    TDataSet* dataSet = DataSet();
    return Active() && dataSet->CanModify() && WhileAlive(dataSet, [=] { dataSet->Edit(); }) &&
           dataSet->IsEditing();
}

void TDataLink::SetBufferCount(int count) {
    BufferCount_ = std::max(count, 1);
    FollowCursor();
    HeardTop_ = Top_; // the caller reads the whole window anew
}

// Copies all ids in one go, as this is called whenever the window moves. A new record is always in the
// window, since the cursor is at it.
std::vector<qint64> TDataLink::RowIds() const {
    if (!Active())
        return {};
    const int newPlace = DataSet()->NewPlace_;
    std::vector<qint64> ids = DataSet()->Rows_->IdsFrom(Top_, RecordCount() - (newPlace >= 0));
    if (newPlace >= 0)
        ids.insert(ids.begin() + (newPlace - Top_), DataSet()->NewId_);
    return ids;
}

int TDataLink::RecordCount() const {
    return Active() ? std::min(BufferCount_, DataSet()->ShownCount() - Top_) : 0;
}

int TDataLink::RowsBehind() const {
    return Active() ? DataSet()->ShownCount() - Top_ - RecordCount() : 0;
}

int TDataLink::ActiveRecord() const {
    return Active() ? std::max(DataSet()->ReadPlace(), 0) - Top_ : 0;
}

void TDataLink::SetActiveRecord(int row) {
    if (Active())
        DataSet()->SetReadPlace(Top_ + row);
}

void TDataLink::LooksChanged() {
    if (Stage() <= Browsing)
        LayoutChanged();
}

void TDataLink::HearAnew() {
    FollowCursor();
    Changes_.AddAll();
    Unheard_ |= Anew;
    HearNext();
}

int TDataLink::Stage() const {
    return !Active() ? Closed : DataSet()->IsEditing() ? DataSet()->EditNumber_ : Browsing;
}

// Tells the link one thing only, as the handler may free it: first of opening or an edit, then of rows, then
// of values in the edited record. Only a move of the cursor is told before the edit that began there.
void TDataLink::HearNext() {
    const auto take = [this](int news) { return std::exchange(Unheard_, Unheard_ & ~news) & news; };
    const int stage = Stage();
    const bool isOpen = stage != Closed, isEditing = stage > Browsing;
    if (isOpen != (Stage_ != Closed) || (isOpen && (Unheard_ & Anew))) {
        Stage_ = stage;
        Unheard_ = 0;
        HeardTop_ = Top_;
        return ActiveChanged();
    }
    if (stage != Stage_ && !(isEditing && (Unheard_ & Scrolled))) {
        Stage_ = stage;
        return EditingChanged();
    }
    if (const int rows = take(AnyRows)) {
        const int shift = Top_ - std::exchange(HeardTop_, Top_);
        return rows == Scrolled  ? DataSetScrolled(shift)
               : rows == Changed ? DataSetChanged()
               : rows == Looks   ? LooksChanged()
                                 : LayoutChanged();
    }
    if (take(Written) && isEditing)
        RecordChanged(nullptr);
}

void TDataLink::PlaceCursorAt(int row) {
    Top_ += ActiveRecord() - row;
    FollowCursor();
}

void TDataLink::FollowCursor() {
    Top_ = Active() ? TopAround(std::max(DataSet()->Cursor_, 0)) : 0;
}

int TDataLink::TopAround(int cursor) const {
    const int margin = std::min(Margin, (BufferCount_ - 1) / 2);
    const int top = std::clamp(Top_, cursor - BufferCount_ + 1 + margin, cursor - margin);
    return std::clamp(top, 0, std::max(DataSet()->ShownCount() - BufferCount_, 0));
}
