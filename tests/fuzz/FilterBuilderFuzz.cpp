#include "../cx/grid/FilterLink.h"
#include "Application.h"
#include "Forms.h"
#include "Fuzz.h"
#include "Metrics.h"
#include "ScriptDesktop.h"
#include "Streams.h"
#include "cxCheckBoxProperties.h"
#include "cxCore.h"
#include "cxCurrencyEdit.h"
#include "cxCustomFilterControl.h"
#include "cxDateEdit.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrids.h"
#include "cxSpinEdit.h"

// A filter builder that opens a damaged file. What it can show can also be edited, written and read again.

namespace {

void FillLink(TFilterLink& link) {
    link.Add<TcxTextEditProperties>(0, "Name", ValueType<TcxStringValueType>());
    link.Add<TcxSpinEditProperties>(1, "Chips", ValueType<TcxIntegerValueType>());
    link.Add<TcxCheckBoxProperties>(2, "Plays", ValueType<TcxBooleanValueType>());
    link.Add<TcxDateEditProperties>(3, "Since", ValueType<TcxDateTimeValueType>());
    link.Add<TcxCurrencyEditProperties>(4, "Money", ValueType<TcxCurrencyValueType>());
}

QByteArray Stored(TcxFilterControl& builder) {
    TMemoryStream stream;
    builder.SaveToStream(stream);
    return stream.Content();
}

void EditAllValues(TcxFilterControl& builder) {
    builder.SetFocus();
    for (size_t i = 0; i < builder.Rows().size() * 4 && builder.FocusedPart().Part != fhpAddCondition; ++i) {
        desktop.Key(VK_TAB);
        if (builder.FocusedPart().Part != fhpValue)
            continue;
        desktop.Key(VK_RETURN);
        desktop.Key(VK_RETURN); // it may not fit its column
        desktop.Key(VK_ESCAPE);
    }
}

struct TProgram {
    TProgram() {
        InitVcl();
        TSystemMetrics metrics;
        metrics.CaretBlinkTime = 0; // else no key would ever be done
        SetMetrics(metrics);
        Application().OnException = [](QObject*, const Exception&) {};
    }
    ~TProgram() { DoneVcl(); }
};

void Use(const QByteArray& file) {
    const auto form = NewOwned<TForm>(nullptr);
    form->SetBounds(0, 0, 600, 400);
    auto* link = New<TFilterLink>(form.get());
    FillLink(*link);
    auto* builder = New<TcxFilterControl>(form.get());
    builder->SetBounds(0, 0, 600, 400);
    builder->SetParent(form.get());
    builder->SetWantTabs(true);
    builder->SetLinkComponent(link);
    form->Show();
    TMemoryStream stream(file);
    try {
        builder->LoadFromStream(stream);
    } catch (const Exception&) {
        Require(builder->Rows().size() == 1, "a part of a damaged file was taken");
        return;
    }
    desktop.Process();
    EditAllValues(*builder);
    builder->GetFilterCaption();
    const QByteArray stored = Stored(*builder);
    TMemoryStream copy(stored);
    builder->LoadFromStream(copy);
    Require(Stored(*builder) == stored, "what was written reads in another way");
    builder->ApplyFilter();
}

} // namespace

std::vector<QByteArray> Seeds() {
    const auto link = NewOwned<TFilterLink>(nullptr);
    TcxFilterCriteriaItemList& root = link->Filter->Root();
    TcxFilterCriteriaItemList& nested = *root.AddSubList(fjkNotOr);
    const auto add = [](TcxFilterCriteriaItemList& list, int item, TcxFilterOperatorCode code,
                        const TVariant& value, const QString& text) {
        list.AddCriterion(TcxFilterItemLink::ByNumber(item), code, value, text);
    };
    add(root, 0, focLike, "A%", "A%");
    add(root, 1, focBetween, TVariant::Array({5, 20}), "5;20");
    add(nested, 0, focInList, TVariant::Array({"a;b", "c", TVariant::Null()}), "a;b;c;blank");
    add(nested, 2, focEqual, true, "True");
    add(nested, 3, focLess, TVariant::Date(45000), "3/15/2023");
    add(nested, 3, focLastWeek, TVariant::Null(), "blank");
    add(root, 4, focNotInList, TVariant::Array({TVariant::Currency(5), TVariant::Currency(7)}), "5;7");
    add(root, 1, focNotEqual, TVariant::Null(), "blank");
    TMemoryStream stream;
    link->Filter->WriteToStream(stream);
    return {stream.Content()};
}

int TestOneInput(const uint8_t* data, size_t size) {
    static const TProgram program;
    const TcxCore core;
    InitEditors();
    InitExtendedEditors();
    InitGrids();
    Use(QByteArray(reinterpret_cast<const char*>(data), qsizetype(size)));
    DoneGrids();
    DoneExtendedEditors();
    DoneEditors();
    return 0;
}
