#include "cxRecordList.h"

int TcxRecordList::PositionOf(int record) const {
    if (record < 0)
        return -1;
    if (record < Count() && Records_[record] == record)
        return record; // as in a table that is neither sorted nor filtered
    constexpr int FewQuestions = 16;
    if (Places_.empty() && QuestionCount_ < FewQuestions) {
        ++QuestionCount_;
        return Records_.Find(record, 0, Count());
    }
    if (Places_.empty())
        NotePlaces();
    const int place = record < int(Places_.size()) ? Places_[record] : -1;
    return place == -1 ? -1
                       : Records_.Find(record, std::max(place - MoveCount_, 0),
                                       std::min(place + MoveCount_ + 1, Count()));
}

void TcxRecordList::NotePlaces() const {
    const std::vector<int> records = ToVector();
    if (!records.empty())
        Places_.assign(std::ranges::max(records) + 1, -1);
    for (size_t i = 0; i < records.size(); ++i)
        if (records[i] != -1)
            Places_[records[i]] = int(i);
    MoveCount_ = 0;
}

void TcxRecordList::NoteMove() {
    constexpr int ManyMoves = 1024;
    if (++MoveCount_ > ManyMoves)
        ForgetPlaces();
}

void TcxRecordList::ForgetPlaces() {
    Places_ = {};
    MoveCount_ = QuestionCount_ = 0;
}

void TcxRecordList::Insert(int position, int record) {
    Records_.Insert(position, record);
    NoteMove();
    if (Places_.empty())
        return;
    if (record >= int(Places_.size()))
        Places_.resize(record + 1, -1);
    Places_[record] = position;
}

void TcxRecordList::Delete(int position) {
    const int record = Records_[position];
    Records_.Delete(position);
    NoteMove();
    if (record >= 0 && !Places_.empty())
        Places_[record] = -1;
}

void TcxRecordList::Renumber(const TcxNewRecordNumbers& numbers) {
    Records_.ForEachPiece([&numbers](std::span<int> records) { numbers.Renumber(records); });
    ForgetPlaces();
    MayHaveGone_ = true;
}

bool TcxRecordList::DropGone() {
    if (!std::exchange(MayHaveGone_, false) || !Records_.DeleteAll(-1))
        return false;
    ForgetPlaces();
    return true;
}
