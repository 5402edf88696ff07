#pragma once

#include "Collections.h"
#include "Events.h"
#include "Variant.h"

class TcxCustomDataController;
class TcxCustomDataField;
class TcxDataSummary;
class TcxDataSummaryItems;

namespace SummaryTypes {
Q_NAMESPACE

enum TcxSummaryKind { skNone, skSum, skMin, skMax, skCount, skAverage };
Q_ENUM_NS(TcxSummaryKind)
enum TcxSummaryPosition { spGroup, spFooter };
Q_ENUM_NS(TcxSummaryPosition)
enum TcxSummaryOption { soNullIgnore = 1, soSelectedRecords = 2 };
Q_DECLARE_FLAGS(TcxSummaryOptions, TcxSummaryOption)
Q_FLAG_NS(TcxSummaryOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxSummaryOptions)
} // namespace SummaryTypes
using namespace SummaryTypes;

// A part of a summary that belongs to one column.
class TcxCustomDataSummaryItem : public TCollectionItem {
    Q_OBJECT

public:
    void Assign(const TPersistent* source) override;

    virtual TcxDataSummary& Summary() const = 0;
    TcxCustomDataController& OwnerController() const;

    TcxCustomDataField* Field() const { return Field_; } // null when it belongs to none
    QObject* LinkedItem() const;
    void AttachToItem(QObject* item);
    void AttachToField(TcxCustomDataField* field);

protected:
    virtual void BeforeFieldChange(TcxCustomDataField* field) { Q_UNUSED(field) }

private:
    TcxCustomDataField* Field_ = nullptr;
};

// One summary value: its column, its kind and its format.
class TcxDataSummaryItem : public TcxCustomDataSummaryItem {
    Q_OBJECT
    Q_PROPERTY(QString Format READ Format WRITE SetFormat)
    Q_PROPERTY(TcxSummaryKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(TcxSummaryPosition Position READ Position WRITE SetPosition)
    Q_PROPERTY(TcxDataSummaryItemGetTextEvent OnGetText MEMBER OnGetText)

public:
    // The value, whether it is for a footer, and the text, which may be replaced.
    using TcxDataSummaryItemGetTextEvent = TEvent<TcxDataSummaryItem*, const TVariant&, bool, QString&>;

    Q_INVOKABLE TcxDataSummaryItem() = default;

    void Assign(const TPersistent* source) override;
    bool StoresProperty(const QByteArray& name) const override;

    TcxDataSummaryItems& Items() const;
    TcxDataSummary& Summary() const override;
    virtual TcxCustomDataField* SummaryField() const { return Field(); } // whose values are summed

    const QString& Format() const { return Format_; }
    void SetFormat(const QString& format);
    TcxSummaryKind Kind() const { return Kind_; }
    void SetKind(TcxSummaryKind kind);
    TcxSummaryPosition Position() const;
    void SetPosition(TcxSummaryPosition position);
    TcxSummaryPosition OwnPosition() const { return Position_; }
    TcxDataSummaryItemGetTextEvent OnGetText;

    QString FormatSummaryValue(const TVariant& value, bool isFooter);

private:
    QString Format_;
    TcxSummaryKind Kind_ = skNone;
    TcxSummaryPosition Position_ = spGroup;
};

struct TcxSummaryEventArguments {
    int RecordIndex;
    TcxDataSummaryItem* SummaryItem;
};

// What a handler may change while a record is added.
struct TcxSummaryEventOutArguments {
    TVariant Value;        // of the record
    TVariant SummaryValue; // so far; Empty at first
    int CountValue;        // of the records so far
    bool Done = false;     // the handler has added the record itself
};

class TcxDataSummaryItems : public TCollection {
    Q_OBJECT
    Q_PROPERTY(TcxSummaryEvent OnSummary MEMBER OnSummary)

public:
    using TcxSummaryEvent =
        TEvent<TcxDataSummaryItems*, const TcxSummaryEventArguments&, TcxSummaryEventOutArguments&>;

    using TCollection::Create;
    virtual void Create(TcxDataSummary* summary);
    void Assign(const TPersistent* source) override;
    TPersistent* Owner() const override;

    TcxDataSummary& Summary() const { return *Summary_; }
    TcxSummaryEvent OnSummary;

    TcxDataSummaryItem* AddItem(QObject* item = nullptr, TcxSummaryKind kind = skNone);
    TcxDataSummaryItem* ItemAt(int index) const { return static_cast<TcxDataSummaryItem*>(Items(index)); }
    int PositionOfItem(const QObject* item) const; // -1 when there is none

    virtual TcxSummaryPosition ItemPosition(const TcxDataSummaryItem& item) const {
        return item.OwnPosition();
    }
    virtual bool IsItemPositionStored(const TcxDataSummaryItem& item) const;
    QString DefaultFormat(TVarKind valueKind, TcxSummaryKind kind, bool isFooter) const;

protected:
    void Update(TCollectionItem* item) override;

private:
    TcxDataSummary* Summary_ = nullptr;
};

class TcxDataFooterSummaryItems : public TcxDataSummaryItems {
    Q_OBJECT

public:
    TcxSummaryPosition ItemPosition(const TcxDataSummaryItem& item) const override;
    bool IsItemPositionStored(const TcxDataSummaryItem& item) const override;
};

class TcxDataGroupSummaryItems : public TcxDataSummaryItems {
    Q_OBJECT
    Q_PROPERTY(QString BeginText READ BeginText WRITE SetBeginText)
    Q_PROPERTY(QString EndText READ EndText WRITE SetEndText)
    Q_PROPERTY(QString Separator READ Separator WRITE SetSeparator)

public:
    void Assign(const TPersistent* source) override;

    const QString& BeginText() const { return BeginText_; }
    void SetBeginText(const QString& text) { ChangeText(BeginText_, text); }
    const QString& EndText() const { return EndText_; }
    void SetEndText(const QString& text) { ChangeText(EndText_, text); }
    const QString& Separator() const { return Separator_; }
    void SetSeparator(const QString& text) { ChangeText(Separator_, text); }

    QString GroupValuesText(const TVariant& values) const; // the text in a group's row

private:
    void ChangeText(QString& text, const QString& newText);

    QString BeginText_ = "(", EndText_ = ")", Separator_ = ",";
};

// A column whose groups have summaries of their own.
class TcxDataSummaryGroupItemLink : public TcxCustomDataSummaryItem {
    Q_OBJECT

public:
    Q_INVOKABLE TcxDataSummaryGroupItemLink() = default;

    TcxDataSummary& Summary() const override;

protected:
    void BeforeFieldChange(TcxCustomDataField* field) override; // removes the field's old link
};

class TcxDataSummaryGroupItemLinks : public TCollection {
    Q_OBJECT

public:
    using TCollection::Create;
    virtual void Create(TcxDataSummary* summary);

    TcxDataSummary& Summary() const { return *Summary_; }
    TcxDataSummaryGroupItemLink* AddLink(QObject* item = nullptr);
    TcxDataSummaryGroupItemLink* LinkAt(int index) const {
        return static_cast<TcxDataSummaryGroupItemLink*>(Items(index));
    }
    int IndexOfItem(const QObject* item) const;

protected:
    void Update(TCollectionItem* item) override;

private:
    TcxDataSummary* Summary_ = nullptr;
};

class TcxDataSummaryGroup : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(TcxDataSummaryGroupItemLinks* Links READ Links WRITE SetLinks)
    Q_PROPERTY(TcxDataGroupSummaryItems* SummaryItems READ SummaryItems WRITE SetSummaryItems)

public:
    Q_INVOKABLE TcxDataSummaryGroup() = default;

    void Create(TCollection* collection) override;
    using TCollectionItem::Create;
    void Assign(const TPersistent* source) override;

    TcxDataSummaryGroupItemLinks* Links() const { return Links_.get(); }
    void SetLinks(TcxDataSummaryGroupItemLinks* source) { Links_->Assign(source); }
    TcxDataGroupSummaryItems* SummaryItems() const { return SummaryItems_.get(); }
    void SetSummaryItems(TcxDataGroupSummaryItems* source) { SummaryItems_->Assign(source); }

protected:
    void Destroy() override;

private:
    Owned<TcxDataSummaryGroupItemLinks> Links_;
    Owned<TcxDataGroupSummaryItems> SummaryItems_;
};

class TcxDataSummaryGroups : public TCollection {
    Q_OBJECT

public:
    using TCollection::Create;
    virtual void Create(TcxDataSummary* summary);

    TcxDataSummary& Summary() const { return *Summary_; }
    TcxDataSummaryGroup* AddGroup() { return static_cast<TcxDataSummaryGroup*>(Add()); }
    TcxDataSummaryGroup* GroupAt(int index) const { return static_cast<TcxDataSummaryGroup*>(Items(index)); }
    TcxDataSummaryGroup* FindByItem(const QObject* item) const; // null when none is linked to it

protected:
    void Update(TCollectionItem* item) override;

private:
    TcxDataSummary* Summary_ = nullptr;
};
