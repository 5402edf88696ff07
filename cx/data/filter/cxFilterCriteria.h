#pragma once

#include "cxFilterOperators.h"

#include "Events.h"
#include "Objects.h"

#include <vector>

class TStream;
class TcxFilterCriteria;
class TcxFilterCriteriaItemList;
class TcxFilterValueList;

// A node of the tree of conditions: a criterion or a list of nodes.
class TcxCustomFilterCriteriaItem {
public:
    virtual ~TcxCustomFilterCriteriaItem() = default;

    TcxFilterCriteriaItemList* Parent() const { return Parent_; } // null for the root
    virtual TcxFilterCriteria& OwnerCriteria() const;
    virtual bool IsList() const = 0;

protected:
    void SignalChange();

private:
    friend class TcxFilterCriteriaItemList;

    TcxFilterCriteriaItemList* Parent_ = nullptr;
};

// One condition on one item.
class TcxFilterCriteriaItem : public TcxCustomFilterCriteriaItem {
public:
    bool IsList() const final { return false; }

    const TcxFilterItemLink& ItemLink() const { return ItemLink_; }
    virtual TcxFilterItemLink TargetItem() const { return ItemLink_; } // by which streams know it
    TcxFilterOperatorCode OperatorCode() const { return Code_; }
    const TcxFilterOperator& Operator() const { return *Operator_; }
    const TVariant& Value() const { return Value_; }
    const QString& DisplayValue() const { return DisplayValue_; }

    virtual TVariant RecordValue(int record) const = 0;
    virtual QString ItemCaption() const = 0; // for the user
    virtual QString ItemName() const = 0;    // in expressions
    bool IsNullValue(const TVariant& value) const;

protected:
    virtual std::unique_ptr<TcxFilterOperator> MakeOperator();

private:
    friend class TcxFilterCriteria;

    TcxFilterItemLink ItemLink_;
    TcxFilterOperatorCode Code_ = focEqual;
    TVariant Value_;
    QString DisplayValue_;
    std::unique_ptr<TcxFilterOperator> Operator_;
};

class TcxFilterCriteriaItemList : public TcxCustomFilterCriteriaItem {
public:
    bool IsList() const final { return true; }
    TcxFilterCriteria& OwnerCriteria() const override;

    TcxFilterJoinKind JoinKind() const { return JoinKind_; }
    void ChangeBoolOperator(TcxFilterJoinKind joinKind);

    int ItemCount() const { return int(Items_.size()); }
    TcxCustomFilterCriteriaItem* ItemAt(int index) const; // null when there is none

    TcxFilterCriteriaItem* AddCriterion(const TcxFilterItemLink& item, TcxFilterOperatorCode code,
                                        const TVariant& value, const QString& displayValue);
    TcxFilterCriteriaItemList* AddSubList(TcxFilterJoinKind joinKind);
    void RemoveItem(TcxCustomFilterCriteriaItem* item); // and frees it
    void Clear();

private:
    friend class TcxFilterCriteria;

    TcxFilterCriteria* Criteria_ = nullptr; // of the root
    TcxFilterJoinKind JoinKind_ = fjkAnd;
    std::vector<std::unique_ptr<TcxCustomFilterCriteriaItem>> Items_;
};

// A filter: a tree of conditions that can be asked about a record, read by the user and stored. What an item
// is and what value it has in a record, a descendant says.
class TcxFilterCriteria : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int MaxValueListCount MEMBER MaxValueListCount)
    Q_PROPERTY(TcxFilterCriteriaOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(QChar PercentWildcard READ PercentWildcard WRITE SetPercentWildcard)
    Q_PROPERTY(QChar UnderscoreWildcard READ UnderscoreWildcard WRITE SetUnderscoreWildcard)
    Q_PROPERTY(TNotifyEvent OnChanged MEMBER OnChanged)

public:
    void Create() override;
    void Assign(const TPersistent* source) override;

    TcxFilterCriteriaItemList& Root() const { return *Root_; }

    int MaxValueListCount = 0; // 0: as many as there are
    bool SupportedLike = true;
    bool TranslateBetween = false; // write it as two comparisons
    bool TranslateIn = false;
    TNotifyEvent OnChanged;

    const QString& DateTimeFormat() const { return DateTimeFormat_; }
    void SetDateTimeFormat(const QString& format);
    TcxFilterCriteriaOptions Options() const { return Options_; }
    void SetOptions(TcxFilterCriteriaOptions options);
    QChar PercentWildcard() const { return PercentWildcard_; }
    void SetPercentWildcard(QChar wildcard);
    QChar UnderscoreWildcard() const { return UnderscoreWildcard_; }
    void SetUnderscoreWildcard(QChar wildcard);
    virtual void ResetToDefaults();

    // Changes between the two are told once, at the end.
    void BeginUpdate() { ++LockCount_; }
    void EndUpdate();
    void CancelUpdate() { --LockCount_; }
    void NoteChange();

    // A null list is the root.
    virtual TcxFilterCriteriaItem* CreateItemIn(TcxFilterCriteriaItemList* list,
                                                const TcxFilterItemLink& item, TcxFilterOperatorCode code,
                                                const TVariant& value, const QString& displayValue);
    virtual TcxFilterCriteriaItem* FindCriterionFor(const TcxFilterItemLink& item) const;
    void RemoveCriteriaFor(const TcxFilterItemLink& item);
    void ClearItems();
    bool HasNoItems() const { return Root_->ItemCount() == 0; }
    bool HasStoredData() const;

    bool IsSatisfiedByRecord(int record) const;

    QString BuildCaption() const;          // for the user
    QString BuildFilterExpression() const; // for a dataset

    void ReadFromStream(TStream& stream);
    void WriteToStream(TStream& stream) const;
    void CopyItems(const TcxFilterCriteria& source);
    virtual void CopyEvents(const TcxFilterCriteria& source);

    virtual TVariant NormalizeValue(const TVariant& value) const;
    bool ValueIsNull(const TVariant& value) const;
    virtual void AdjustValueText(const TcxFilterCriteriaItem& item, const TVariant& value,
                                 QString& text) const;

    virtual int ItemToStreamID(const TcxFilterItemLink& item) const = 0;
    virtual TcxFilterItemLink StreamIDToItem(int id) const = 0;

protected:
    void Destroy() override;

    virtual std::unique_ptr<TcxFilterCriteriaItem> MakeItem() = 0;
    virtual std::unique_ptr<TcxFilterValueList> MakeValueList();
    virtual void CriteriaChanged(); // told once for each bracket
    void PrepareOperators();

private:
    std::unique_ptr<TcxFilterCriteriaItemList> Root_;
    TcxFilterCriteriaOptions Options_;
    QString DateTimeFormat_;
    QChar PercentWildcard_ = '%';
    QChar UnderscoreWildcard_ = '_';
    int LockCount_ = 0;
    bool Changed_ = false;
};

// The trimmed part of a text up to the next ";", and the position behind it.
QString ExtractSemicolonItem(const QString& text, int& position);
