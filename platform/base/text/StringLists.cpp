#include "StringLists.h"

#include "Exceptions.h"
#include "FileNames.h"
#include "Guards.h"
#include "Text.h"

#include <algorithm>

void TStrings::Put(int index, const QString& text) {
    QObject* object = GetObject(index);
    Delete(index);
    Insert(index, text, object);
}

QObject* TStrings::GetObject(int index) const {
    Q_UNUSED(index)
    return nullptr;
}

void TStrings::PutObject(int index, QObject* object) {
    Q_UNUSED(index)
    Q_UNUSED(object)
}

void TStrings::Clear() {
    Update([this] {
        for (int i = Count() - 1; i >= 0; --i)
            Delete(i);
    });
}

int TStrings::Add(const QString& text, QObject* object) {
    const int index = Count();
    Insert(index, text, object);
    return index;
}

void TStrings::AddStrings(const TStrings& strings) {
    const QStringList texts = strings.ToStringList();
    Update([&] {
        for (int i = 0; i < texts.size(); ++i)
            Add(texts[i], strings.GetObject(i));
    });
}

void TStrings::AddStrings(const QStringList& strings) {
    Update([&] {
        for (const QString& text : strings)
            Add(text);
    });
}

void TStrings::Assign(const TPersistent* source) {
    if (source == this)
        return;
    const auto* strings = qobject_cast<const TStrings*>(source);
    if (!strings) {
        TPersistent::Assign(source);
        return;
    }
    Update([&] {
        Clear();
        AddStrings(*strings);
    });
}

int TStrings::IndexOf(const QString& text) const {
    for (int i = 0, count = Count(); i < count; ++i)
        if (SameText(Get(i), text))
            return i;
    return -1;
}

QString TStrings::Names(int index) const {
    const QString line = Get(index);
    return line.left(std::max<qsizetype>(line.indexOf('='), 0));
}

QString TStrings::Values(const QString& name) const {
    const int index = IndexOfName(name);
    return index < 0 ? QString() : Get(index).mid(name.size() + 1);
}

void TStrings::SetValue(const QString& name, const QString& value) {
    const int index = IndexOfName(name);
    const QString line = name + '=' + value;
    if (index < 0)
        Add(line);
    else
        Put(index, line);
}

int TStrings::IndexOfName(const QString& name) const {
    for (int i = 0, count = Count(); i < count; ++i) {
        const QString line = Get(i);
        if (line.size() > name.size() && line[name.size()] == '=' &&
            line.startsWith(name, Qt::CaseInsensitive))
            return i;
    }
    return -1;
}

QString TStrings::Text() const {
    QString text;
    for (int i = 0, count = Count(); i < count; ++i)
        text += Get(i) + QLatin1String("\r\n");
    return text;
}

void TStrings::SetText(const QString& text) {
    QStringList lines = SplitAtLineBreaks(text);
    if (lines.last().isEmpty())
        lines.removeLast();
    Update([&] {
        Clear();
        AddStrings(lines);
    });
}

QStringList TStrings::ToStringList() const {
    QStringList strings;
    for (int i = 0, count = Count(); i < count; ++i)
        strings += Get(i);
    return strings;
}

void TStrings::LoadFromFile(const QString& fileName) {
    SetText(QString::fromUtf8(ReadWholeFile(fileName)));
}

void TStrings::SaveToFile(const QString& fileName) const {
    WriteWholeFile(fileName, Text().toUtf8());
}

void TStrings::BeginUpdate() {
    if (UpdateCount_ == 0)
        SetUpdateState(true);
    ++UpdateCount_;
}

void TStrings::EndUpdate() {
    --UpdateCount_;
    if (UpdateCount_ == 0)
        SetUpdateState(false);
}

void TStrings::Update(const std::function<void()>& change) {
    BeginUpdate();
    InAnyCase(change, [this] { EndUpdate(); });
}

QString TStringList::Get(int index) const {
    return At(index).Text;
}

void TStringList::Put(int index, const QString& text) {
    At(index);
    RequireUnsorted();
    Changing();
    Items_[index].Text = text;
    Changed();
}

QObject* TStringList::GetObject(int index) const {
    return At(index).Object;
}

void TStringList::PutObject(int index, QObject* object) {
    At(index);
    Changing();
    Items_[index].Object = object;
    Changed();
}

void TStringList::Insert(int index, const QString& text, QObject* object) {
    if (index < 0 || index > Count())
        throw EListError(index);
    RequireUnsorted();
    InsertItem(index, {text, object});
}

void TStringList::Delete(int index) {
    At(index);
    Changing();
    Items_.erase(Items_.begin() + index);
    Changed();
}

void TStringList::Clear() {
    if (Items_.empty())
        return;
    Changing();
    Items_.clear();
    Changed();
}

int TStringList::Add(const QString& text, QObject* object) {
    int index = Count();
    if (Sorted_ && Find(text, index)) {
        if (Duplicates == TDuplicates::Ignore)
            return index;
        if (Duplicates == TDuplicates::Error)
            throw EListError(QStringLiteral("String list does not allow duplicates"));
    }
    InsertItem(index, {text, object});
    return index;
}

int TStringList::IndexOf(const QString& text) const {
    if (int index; Sorted_ && Find(text, index))
        return index;
    if (!std::exchange(Searched_, true))
        return TStrings::IndexOf(text);
    if (Places_.isEmpty())
        for (int i = Count() - 1; i >= 0; --i)
            Places_.insert(WithoutCase(Items_[i].Text), i);
    return Places_.value(WithoutCase(text), -1);
}

bool TStringList::Find(const QString& text, int& index) const {
    const auto place =
        std::lower_bound(Items_.begin(), Items_.end(), text, [](const TItem& item, const QString& wanted) {
            return AnsiCompareText(item.Text, wanted) < 0;
        });
    index = int(place - Items_.begin());
    return place != Items_.end() && AnsiCompareText(place->Text, text) == 0;
}

void TStringList::Sort() {
    Changing();
    std::stable_sort(Items_.begin(), Items_.end(),
                     [](const TItem& a, const TItem& b) { return AnsiCompareText(a.Text, b.Text) < 0; });
    Changed();
}

void TStringList::SetSorted(bool sorted) {
    if (sorted && !Sorted_)
        Sort();
    Sorted_ = sorted;
}

void TStringList::SetUpdateState(bool updating) {
    if (updating)
        Changing();
    else
        Changed();
}

const TStringList::TItem& TStringList::At(int index) const {
    if (index < 0 || index >= Count())
        throw EListError(index);
    return Items_[index];
}

void TStringList::RequireUnsorted() const {
    if (Sorted_)
        throw EListError(QStringLiteral("Operation not allowed on sorted string list"));
}

void TStringList::InsertItem(int index, TItem item) {
    Changing();
    Items_.insert(Items_.begin() + index, std::move(item));
    Changed();
}

void TStringList::Changing() {
    if (UpdateCount() == 0)
        OnChanging(this);
}

void TStringList::Changed() {
    Places_.clear();
    Searched_ = false;
    if (UpdateCount() == 0)
        OnChange(this);
}
