#include "cxRegExpr.h"

#include "cxRegExprItems.h"
#include "cxRegExprParser.h"
#include "cxRegExprTexts.h"

static constexpr int StartState = 0;
static constexpr int EndState = 1;

QString TcxRegExprError::Text() const {
    QString place;
    if (Line > 0) {
        place = QStringLiteral("Line%1").arg(Line);
        if (Column > 0)
            place += QStringLiteral(", Char%1").arg(Column);
        place += QStringLiteral(": ");
    }
    return place + Message;
}

namespace {

// Turns the parsed expression into states. Each method continues from a state and answers where it ended.
class TStateBuilder {
public:
    std::vector<TcxRegExprState> Build(const TcxRegExprAlts& alternatives) {
        AddState();
        AddState();
        AddAlternatives(alternatives, StartState, EndState);
        return std::move(States_);
    }

private:
    int AddState(std::shared_ptr<const TcxRegExprItem> item = nullptr) {
        States_.push_back({std::move(item), {}});
        return int(States_.size()) - 1;
    }

    void Link(int from, int to) { States_[from].Next.push_back(to); }

    int Junction(int from) {
        const int state = AddState();
        Link(from, state);
        return state;
    }

    void AddAlternatives(const TcxRegExprAlts& alternatives, int from, int to) {
        for (const TcxRegExprAlt& alternative : alternatives) {
            int end = from;
            for (const TcxRegExprPart& part : alternative)
                end = AddRepeated(part, end);
            Link(end, to);
        }
    }

    int AddRepeated(const TcxRegExprPart& part, int from) {
        if (part.IsUnlimited())
            return AddLoop(part, from);
        for (int i = 0; i < part.Min; ++i)
            from = AddOnce(part, from);
        if (part.Max == part.Min)
            return from;
        const int end = Junction(from);
        for (int i = part.Min; i < part.Max; ++i) {
            from = AddOnce(part, from);
            Link(from, end);
        }
        return end;
    }

    int AddLoop(const TcxRegExprPart& part, int from) {
        for (int i = 1; i < part.Min; ++i)
            from = AddOnce(part, from);
        const int entry = Junction(from);
        const int end = AddOnce(part, entry);
        Link(end, entry);
        return part.Min == 0 ? entry : end;
    }

    int AddOnce(const TcxRegExprPart& part, int from) {
        const int state = AddState(part.Item);
        if (part.Item)
            Link(from, state);
        else
            AddAlternatives(*part.Alternatives, from, state);
        return state;
    }

    std::vector<TcxRegExprState> States_;
};

} // namespace

void TcxRegExpr::Compile(const QString& source) {
    const QString text = source; // which may be `Source_`
    Discard();
    States_ = TStateBuilder().Build(ParseRegExpr(text));
    Source_ = text;
    Restart();
}

void TcxRegExpr::Discard() {
    Source_.clear();
    States_.clear();
    History_.clear();
}

void TcxRegExpr::CheckCompiled() const {
    if (!IsCompiled())
        throw Exception(ResolveResourceString(scxRegExprNotCompiled));
}

// Walks through the junctions, each of them once: loops that take no character do no harm.
TcxRegExpr::TPosition TcxRegExpr::PositionAt(std::vector<int> states) const {
    TPosition position{std::move(states), {}, false};
    std::vector<bool> seen(States_.size());
    std::vector<int> open = position.States;
    while (!open.empty()) {
        const int from = open.back();
        open.pop_back();
        for (const int state : States_[from].Next) {
            if (seen[state])
                continue;
            seen[state] = true;
            if (States_[state].Item)
                position.Ahead.push_back(state);
            else
                open.push_back(state);
        }
    }
    position.IsFinal = seen[EndState];
    return position;
}

bool TcxRegExpr::StepForward(QChar& character) {
    CheckCompiled();
    std::vector<int> states;
    QChar taken = character;
    for (const int state : History_.back().Ahead) {
        QChar typed = character;
        if (!States_[state].Item->Accepts(typed, CaseInsensitive))
            continue;
        if (states.empty())
            taken = typed;
        states.push_back(state);
    }
    if (states.empty())
        return false;
    History_.push_back(PositionAt(std::move(states)));
    character = taken;
    return true;
}

bool TcxRegExpr::StepBack() {
    if (AtStart())
        return false;
    History_.pop_back();
    return true;
}

void TcxRegExpr::Restart() {
    CheckCompiled();
    History_.clear();
    History_.push_back(PositionAt({StartState}));
}

bool TcxRegExpr::AtStart() const {
    CheckCompiled();
    return History_.size() == 1;
}

bool TcxRegExpr::AtFinal() const {
    CheckCompiled();
    return History_.back().IsFinal;
}

QString TcxRegExpr::FilterText(const QString& text) {
    CheckCompiled();
    QString accepted;
    for (QChar character : text)
        if (StepForward(character))
            accepted += character;
    return accepted;
}

std::optional<QChar> TcxRegExpr::OnlyCharacter(const std::vector<int>& states) const {
    std::optional<QChar> only;
    for (const int state : states) {
        const std::optional<QChar> character = States_[state].Item->OnlyCharacter();
        if (!character || (only && *only != *character))
            return std::nullopt;
        only = character;
    }
    return only;
}

QString TcxRegExpr::ForcedText() const {
    CheckCompiled();
    QString forced;
    for (TPosition position = History_.back(); !position.IsFinal; position = PositionAt(position.Ahead)) {
        const std::optional<QChar> only = OnlyCharacter(position.Ahead);
        if (!only)
            break;
        forced += *only;
    }
    return forced;
}
