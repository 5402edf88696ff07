#include "GridFixture.h"

#include "Dice.h"
#include "Streams.h"
#include "cxCustomFilterControl.h"

// A user builds filters at random. A plain tree goes along, and tells which records the grid must show.

namespace {

struct TNode {
    TcxFilterJoinKind JoinKind = fjkAnd; // of a group
    std::vector<TNode> Rows = {};
    TcxGridColumn* Column = nullptr; // null for groups
    TcxConditionOperator Operator = copNone;
    QStringList Values = {}; // "": none
};

struct TPlace {
    TNode* Node;
    TNode* Parent;
};

void List(TNode& node, TNode* parent, std::vector<TPlace>& places) {
    places.push_back({&node, parent});
    for (TNode& row : node.Rows)
        List(row, &node, places);
}

std::vector<TPlace> AllPlaces(TNode& root) {
    std::vector<TPlace> places;
    List(root, nullptr, places);
    return places;
}

bool RemoveNode(TNode& group, const TNode* node) {
    for (size_t i = 0; i < group.Rows.size(); ++i) {
        const bool isEmptied =
            &group.Rows[i] != node && RemoveNode(group.Rows[i], node) && group.Rows[i].Rows.empty();
        if (&group.Rows[i] != node && !isEmptied)
            continue;
        group.Rows.erase(group.Rows.begin() + ptrdiff_t(i));
        return true;
    }
    return false;
}

bool Matches(const QString& text, const QString& pattern) { // of one "%" at most
    const qsizetype rest = pattern.indexOf('%');
    return rest < 0 ? text == pattern
                    : text.startsWith(pattern.left(rest)) && text.endsWith(pattern.mid(rest + 1));
}

} // namespace

class RandomFilterTest : public GridTest {
protected:
    RandomFilterTest() {
        Form->SetBounds(0, 0, 1500, 1400);
        Builder = Add<TcxFilterControl>({400, 0, 1500, 1400});
        Fill(40);
        Show();
        Builder->SetLinkComponent(Table);
        Data().Filter()->SetActive(true);
    }

    // What the user does
    void Click(const TcxFilterHitInfo& part) {
        const TRect rect = Builder->ViewInfo().PartRect(part);
        desktop.Click(Builder->Handle(), {(rect.Left + rect.Right) / 2, (rect.Top + rect.Bottom) / 2});
    }
    void Choose(const TcxFilterHitInfo& part, int index) {
        Click(part);
        desktop.Key(VK_HOME);
        for (int i = 0; i < index; ++i)
            desktop.Key(VK_DOWN);
        desktop.Key(VK_RETURN);
    }
    QString RandomValue(const TNode& node) {
        if (node.Column == Number)
            return QString::number(Dice(40));
        const QString name = QStringLiteral("Player %1").arg(Dice(40));
        return IsLikeOperator(node.Operator) && Dice(2) ? name.left(8) + '%' : name;
    }
    void EnterValue(int row, TNode& node) {
        const int index = Dice(int(node.Values.size()));
        QString& value = node.Values[index] = RandomValue(node);
        Click({fhpValue, Builder->Rows()[size_t(row)], index});
        desktop.Key('A', ssCtrl);
        desktop.Type(value);
        desktop.Key(VK_RETURN);
    }
    void SetOperator(TNode& node, TcxConditionOperator op) {
        if (IsLikeOperator(node.Operator) && !IsLikeOperator(op))
            node.Values.replaceInStrings("%", ""); // no patterns any more
        node.Operator = op;
        const bool isList = op == copInList || op == copNotInList;
        if (!OperatorHasValue(op))
            node.Values = QStringList{QString()};
        else if (!isList)
            node.Values.resize(op == copBetween || op == copNotBetween ? 2 : 1);
    }
    void SetColumn(TNode& node, int index) {
        node.Column = static_cast<TcxGridColumn*>(Table->Items()[size_t(index)]);
        node.Values = QStringList{QString()};
        SetOperator(node, node.Column == Name ? copLike : copEqual);
    }
    TNode NewNode() {
        TNode node;
        SetColumn(node, 0);
        return node;
    }

    void Change(int row, const TPlace& place) {
        TNode& node = *place.Node;
        TcxFilterRow* shown = Builder->Rows()[size_t(row)];
        TNode& group = node.Column ? *place.Parent : node;
        switch (Dice(8)) {
        case 0:
            desktop.AnswerPopup({"Add Condition"});
            Click({fhpRowButton, shown});
            group.Rows.push_back(NewNode());
            return;
        case 1:
            desktop.AnswerPopup({"Add Group"});
            Click({fhpRowButton, shown});
            group.Rows.push_back({.Rows = {NewNode()}});
            return;
        case 2:
            if (!place.Parent)
                return;
            desktop.AnswerPopup({"Remove Row"});
            Click({fhpRowButton, shown});
            RemoveNode(Root, &node);
            return;
        case 3:
            Table->Items()[0]->MoveToIndex(1); // the columns change places
            return;
        default:
            return node.Column ? ChangeCondition(row, node) : ChangeGroup(shown, node);
        }
    }
    void ChangeGroup(TcxFilterRow* shown, TNode& node) {
        node.JoinKind = TcxFilterJoinKind(Dice(4));
        Choose({fhpBoolOperator, shown}, node.JoinKind);
    }
    void ChangeCondition(int row, TNode& node) {
        TcxFilterRow* shown = Builder->Rows()[size_t(row)];
        const int choice = Dice(6);
        if (choice == 0) {
            const int index = Dice(2);
            Choose({fhpItem, shown}, index);
            if (node.Column != Table->Items()[size_t(index)])
                SetColumn(node, index);
        } else if (choice < 3) {
            std::vector<TcxConditionOperator> operators;
            for (int i = copEqual; i < ConditionOperatorCount; ++i)
                if (shown->AsCondition()->Editing->Operators[size_t(i)])
                    operators.push_back(TcxConditionOperator(i));
            const int index = Dice(int(operators.size()));
            Choose({fhpOperator, shown}, index);
            SetOperator(node, operators[size_t(index)]);
        } else if (OperatorHasValue(node.Operator)) {
            if (choice == 3 && shown->AsCondition()->IsList()) {
                Click({fhpAddValue, shown});
                node.Values.emplace_back();
            }
            EnterValue(row, node);
        }
    }

    // What must come of it
    bool Holds(const TNode& node, int record) const {
        if (!node.Column)
            return GroupHolds(node, record);
        const TVariant own = Data().ValueAt(record, node.Column->Index());
        const auto order = [&](const QString& value) { // of the record's value and this one
            return value.isEmpty()         ? 1
                   : node.Column == Number ? own.ToInteger() - value.toInt()
                                           : QString::compare(own.ToText(), value);
        };
        const QString& first = node.Values.front();
        const auto isBetween = [&] { return order(first) * order(node.Values[1]) <= 0; };
        const auto isInList = [&] {
            return std::ranges::any_of(node.Values, [&](const QString& value) { return order(value) == 0; });
        };
        switch (node.Operator) {
        case copEqual:
            return order(first) == 0;
        case copNotEqual:
            return order(first) != 0;
        case copLess:
            return order(first) < 0;
        case copLessEqual:
            return order(first) <= 0;
        case copGreater:
            return order(first) > 0;
        case copGreaterEqual:
            return order(first) >= 0;
        case copLike:
            return Matches(own.ToText(), first);
        case copNotLike:
            return !Matches(own.ToText(), first);
        case copBlank:
            return false;
        case copNotBlank:
            return true;
        case copBetween:
            return isBetween();
        case copNotBetween:
            return !isBetween();
        case copInList:
            return isInList();
        default:
            return !isInList();
        }
    }
    bool GroupHolds(const TNode& group, int record) const {
        const auto holds = [&](const TNode& node) { return Holds(node, record); };
        const bool takesAll = group.JoinKind == fjkAnd || group.JoinKind == fjkNotAnd;
        const bool denies = group.JoinKind == fjkNotAnd || group.JoinKind == fjkNotOr;
        const bool joined =
            takesAll ? std::ranges::all_of(group.Rows, holds) : std::ranges::any_of(group.Rows, holds);
        return group.Rows.empty() || joined != denies;
    }

    // Applied filters come back with what "equals" nothing as blanks, and ranges in order.
    void TakeBack(TNode& node) {
        for (TNode& row : node.Rows)
            TakeBack(row);
        if (node.Values.empty())
            return;
        if (node.Values[0].isEmpty() && (node.Operator == copEqual || node.Operator == copNotEqual))
            SetOperator(node, node.Operator == copEqual ? copBlank : copNotBlank);
        if (node.Operator != copBetween && node.Operator != copNotBetween)
            return;
        QString &low = node.Values[0], &high = node.Values[1];
        if (node.Column == Number && !low.isEmpty() && !high.isEmpty() ? low.toInt() > high.toInt()
                                                                       : low > high)
            std::swap(low, high);
    }

    QString Text(const TNode& node) const {
        QStringList parts{node.Column ? node.Column->Caption() + ' ' + OperatorDisplayName(node.Operator)
                                      : BoolOperatorCaption(node.JoinKind)};
        parts += node.Values;
        for (const TNode& row : node.Rows)
            parts += Text(row);
        return '(' + parts.join(' ') + ')';
    }
    QString ShownText(TcxFilterRow* row) const {
        QStringList parts;
        if (const TcxFilterGroup* group = row->AsGroup()) {
            parts += BoolOperatorCaption(group->JoinKind);
            for (const auto& inner : group->Rows())
                parts += ShownText(inner.get());
        } else {
            const TcxFilterCondition& condition = *row->AsCondition();
            parts += Builder->ItemCaption(condition.Item) + ' ' + OperatorDisplayName(condition.Operator);
            for (const TcxFilterEditValue& value : condition.Values)
                parts += VarToStr(value.Value);
        }
        return '(' + parts.join(' ') + ')';
    }

    void CheckRecords() {
        std::vector<int> expected, shown;
        for (int i = 0; i < Data().StoredRecordCount(); ++i)
            if (GroupHolds(Root, i))
                expected.push_back(i);
        for (int i = 0; i < Data().Info().RecordListCount(); ++i)
            shown.push_back(Data().Info().RecordListItem(i));
        EXPECT_EQ(shown, expected) << Text(Root).toStdString();
    }

    TDice Dice;
    TNode Root;
    QPointer<TcxFilterControl> Builder;
};

TEST_F(RandomFilterTest, ShowsWhatWasBuilt) {
    for (int round = 0; round < 400 && !HasFailure(); ++round) {
        auto places = AllPlaces(Root);
        if (places.size() > 30) {
            Builder->Clear();
            Root = {};
            continue;
        }
        const int row = Dice(int(places.size()));
        Change(row, places[size_t(row)]);
        EXPECT_EQ(ShownText(Builder->Rows()[0]), Text(Root)) << round;
        if (Dice(4) == 0) {
            Builder->ApplyFilter();
            CheckRecords();
            TakeBack(Root);
        } else if (Dice(8) == 0) {
            TMemoryStream stream;
            Builder->SaveToStream(stream);
            Builder->Clear();
            stream.SetPosition(0);
            Builder->LoadFromStream(stream);
            TakeBack(Root);
        }
        EXPECT_EQ(ShownText(Builder->Rows()[0]), Text(Root)) << round;
    }
}
