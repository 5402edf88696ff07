#include "cxRecordShifts.h"

#include "ChangeAll.h"

#include <numeric>

void TcxRecordShifts::TStep::Follow(std::span<int> numbers) const {
    switch (Kind) {
    case Insertion:
        ChangeAll(numbers, [at = Record](int number) { return number + (number >= at); });
        break;
    case Deletion:
        ChangeAll(numbers, [at = Record](int number) { return number == at ? -1 : number - (number > at); });
        break;
    case Cut:
        ChangeAll(numbers, [at = Record](int number) { return number >= at ? -1 : number; });
        break;
    case Move:
        ChangeAll(numbers,
                  [from = Record, to = To](int number) { return NumberAfterMove(number, from, to); });
        break;
    }
}

TcxNewRecordNumbers::TcxNewRecordNumbers(const TcxRecordShifts& shifts,
                                         std::vector<TcxRecordShifts::TNote>& notes)
    : Steps_(shifts.Steps_) {
    constexpr size_t FewSteps = 16;
    if (Steps_.size() > FewSteps) {
        UndoSteps(std::exchange(Steps_, {}), notes);
        return;
    }
    for (auto& [record, stepCount] : notes) {
        for (; stepCount < int(Steps_.size()); ++stepCount)
            Steps_[stepCount].Follow({&record, 1});
        stepCount = 0;
    }
}

// Undoes the steps from the last to the first. After each, Numbers_ maps the record numbers of that time to
// the present ones.
void TcxNewRecordNumbers::UndoSteps(const std::vector<TStep>& steps,
                                    std::vector<TcxRecordShifts::TNote>& notes) {
    int last = 0, insertions = 0;
    for (const TStep& step : steps) {
        last = std::max({last, step.Record, step.To});
        insertions += step.Kind == TStep::Insertion;
    }
    std::vector<int> numbers(last + insertions + 1);
    std::iota(numbers.begin(), numbers.end(), 0);
    Numbers_ = TcxPiecedList(numbers);
    FirstNumberBehind_ = Numbers_.Count();
    auto note = notes.rbegin();
    for (int count = int(steps.size()); count >= 0; --count) {
        for (; note != notes.rend() && note->StepCount == count; ++note)
            *note = {(*this)[note->Record], 0};
        if (count > 0)
            Undo(steps[count - 1]);
    }
}

void TcxNewRecordNumbers::Undo(const TStep& step) {
    switch (step.Kind) {
    case TStep::Insertion:
        if (step.Record < Numbers_.Count())
            Numbers_.Delete(step.Record);
        break;
    case TStep::Deletion:
        if (step.Record <= Numbers_.Count())
            Numbers_.Insert(step.Record, -1);
        break;
    case TStep::Cut:
        while (Numbers_.Count() > step.Record)
            Numbers_.Delete(Numbers_.Count() - 1);
        FirstNumberBehind_ = -1;
        break;
    case TStep::Move: {
        while (Numbers_.Count() <= std::max(step.Record, step.To))
            Numbers_.Insert(Numbers_.Count(), FirstNumberBehind_ == -1 ? -1 : FirstNumberBehind_++);
        const int number = Numbers_[step.To];
        Numbers_.Delete(step.To);
        Numbers_.Insert(step.Record, number);
        break;
    }
    }
}

int TcxNewRecordNumbers::operator[](int oldNumber) const {
    if (Steps_.empty() && oldNumber >= 0) {
        if (oldNumber < Numbers_.Count())
            return Numbers_[oldNumber];
        return FirstNumberBehind_ == -1 ? -1 : oldNumber - Numbers_.Count() + FirstNumberBehind_;
    }
    for (const TStep& step : Steps_)
        step.Follow({&oldNumber, 1});
    return oldNumber;
}

void TcxNewRecordNumbers::Renumber(std::span<int> oldNumbers) const {
    for (const TStep& step : Steps_)
        step.Follow(oldNumbers);
    if (Steps_.empty())
        for (int& number : oldNumbers)
            number = (*this)[number];
}
