#pragma once

#include "Events.h"
#include "Objects.h"

#include <QHash>
#include <QStringList>

#include <functional>
#include <vector>

// A list of texts, each with an object beside it. Descendants decide where the texts live.
class TStrings : public TPersistent {
    Q_OBJECT

public:
    virtual int Count() const = 0;
    virtual QString Get(int index) const = 0;
    virtual void Put(int index, const QString& text);
    virtual QObject* GetObject(int index) const;
    virtual void PutObject(int index, QObject* object);
    virtual void Insert(int index, const QString& text, QObject* object = nullptr) = 0;
    virtual void Delete(int index) = 0;
    virtual void Clear();

    QString operator[](int index) const { return Get(index); }

    virtual int Add(const QString& text, QObject* object = nullptr); // answers its index
    void AddStrings(const TStrings& strings);
    void AddStrings(const QStringList& strings);
    void Assign(const TPersistent* source) override;

    virtual int IndexOf(const QString& text) const; // ignoring case, -1 when missing

    // Lines of the form "name=value".
    QString Names(int index) const;
    QString Values(const QString& name) const;
    void SetValue(const QString& name, const QString& value);
    int IndexOfName(const QString& name) const;

    // All lines, each ended by CR LF. SetText() takes CR LF, CR or LF.
    virtual QString Text() const;
    virtual void SetText(const QString& text);

    // The texts as copies and form files hold them: for a memo, its lines as typed, not as wrapped.
    virtual QStringList ToStringList() const;

    void LoadFromFile(const QString& fileName);
    void SaveToFile(const QString& fileName) const; // a new file, then renamed

    // Changes between the two calls are reported once, at the end.
    void BeginUpdate();
    void EndUpdate();

protected:
    virtual void SetUpdateState(bool updating) { Q_UNUSED(updating) }
    int UpdateCount() const { return UpdateCount_; }

private:
    void Update(const std::function<void()>& change);

    int UpdateCount_ = 0;
};

enum class TDuplicates { Ignore, Accept, Error };

// Holds its texts itself. A sorted list follows the locale's order, ignoring case.
class TStringList : public TStrings {
    Q_OBJECT

public:
    Q_INVOKABLE TStringList() = default;

    int Count() const override { return int(Items_.size()); }
    QString Get(int index) const override;
    void Put(int index, const QString& text) override;
    QObject* GetObject(int index) const override;
    void PutObject(int index, QObject* object) override;
    void Insert(int index, const QString& text, QObject* object = nullptr) override;
    void Delete(int index) override;
    void Clear() override;
    int Add(const QString& text, QObject* object = nullptr) override;

    int IndexOf(const QString& text) const override;
    bool Find(const QString& text, int& index) const; // in a sorted list; index is where it is or would be
    void Sort();

    bool Sorted() const { return Sorted_; }
    void SetSorted(bool sorted);
    TDuplicates Duplicates = TDuplicates::Ignore;

    TNotifyEvent OnChanging;
    TNotifyEvent OnChange;

protected:
    void SetUpdateState(bool updating) override;

private:
    struct TItem {
        QString Text;
        QObject* Object = nullptr;
    };

    const TItem& At(int index) const;
    void RequireUnsorted() const;
    void InsertItem(int index, TItem item);
    void Changing();
    void Changed();

    std::vector<TItem> Items_;
    bool Sorted_ = false;

    // The index at which each text comes first. Made only by the second search after a change.
    mutable QHash<QString, int> Places_;
    mutable bool Searched_ = false;
};
