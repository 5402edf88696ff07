#pragma once

#include "cxColumnValues.h"
#include "cxFilterOperators.h"

#include "Events.h"
#include "Guards.h"
#include "Objects.h"

#include <vector>

class TStream;
class TcxDataStorage;
class TcxFilterCriteria;
class TcxFilterCriteriaItemList;
class TcxFilterValueList;
class TcxValueDef;

// A node of the tree of conditions: a criterion or a list of nodes.
class TcxCustomFilterCriteriaItem {
public:
    virtual ~TcxCustomFilterCriteriaItem() = default;

    TcxFilterCriteriaItemList* Parent() const { return Parent_; } // null for the root
    TcxFilterCriteria& OwnerCriteria() const { return *Criteria_; }
    virtual bool IsList() const = 0;

private:
    friend class TcxFilterCriteriaItemList;

    TcxFilterCriteriaItemList* Parent_ = nullptr;
    TcxFilterCriteria* Criteria_ = nullptr;
};

// Where a storage holds the values of an item.
struct TcxFilterColumn {
    const TcxDataStorage* Storage = nullptr;
    const TcxValueDef* Def = nullptr; // null when they come from elsewhere
};

// One condition on one item.
class TcxFilterCriteriaItem : public TcxCustomFilterCriteriaItem {
public:
    bool IsList() const final { return false; }

    const TcxFilterItemLink& ItemLink() const { return ItemLink_; }
    virtual TcxFilterItemLink TargetItem() const { return ItemLink_; } // the item as streams name it
    TcxFilterOperatorCode OperatorCode() const { return Code_; }
    const TcxFilterOperator& Operator() const { return *Operator_; }
    const TVariant& Value() const { return Value_; }
    const QString& DisplayValue() const { return DisplayValue_; }

    virtual TVariant RecordValue(int record) const = 0;
    virtual TcxFilterColumn Column() const { return {}; } // the column with the values of RecordValue
    virtual QString ItemCaption() const = 0;              // for the user
    virtual QString ItemName() const = 0;                 // in expressions
    bool IsNullValue(const TVariant& value) const;

protected:
    virtual std::unique_ptr<TcxFilterOperator> MakeOperator();

private:
    friend class TcxFilterCriteria;
    friend class TcxFilterCriteriaItemList;

    void Prepare(); // works out what is the same for all records
    bool IsSatisfiedByRecord(int record) const;

    TcxFilterItemLink ItemLink_;
    TcxFilterOperatorCode Code_ = focEqual;
    TVariant Value_;
    TVariant NormalizedValue_;
    mutable TcxColumnValues ColumnValues_; // by the type that the column had last
    mutable bool ComparesColumn_ = false;
    QString DisplayValue_;
    std::unique_ptr<TcxFilterOperator> Operator_;
};

class TcxFilterCriteriaItemList : public TcxCustomFilterCriteriaItem {
public:
    TcxFilterCriteriaItemList(TcxFilterCriteria& criteria, TcxFilterJoinKind joinKind) : JoinKind_(joinKind) {
        Criteria_ = &criteria;
    }

    bool IsList() const final { return true; }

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

    void Add(std::unique_ptr<TcxCustomFilterCriteriaItem> item);
    std::unique_ptr<TcxCustomFilterCriteriaItem> TakeOut(TcxCustomFilterCriteriaItem* item);
    bool IsSatisfiedByRecord(int record) const;

    TcxFilterJoinKind JoinKind_;
    std::vector<std::unique_ptr<TcxCustomFilterCriteriaItem>> Items_;
};

// A filter: a tree of conditions that can be asked about a record, read by the user and stored. Descendants
// define what an item is and which value it has in a record.
class TcxFilterCriteria : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int MaxValueListCount MEMBER MaxValueListCount)
    Q_PROPERTY(TcxFilterCriteriaOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(QChar PercentWildcard READ PercentWildcard WRITE SetPercentWildcard)
    Q_PROPERTY(QChar UnderscoreWildcard READ UnderscoreWildcard WRITE SetUnderscoreWildcard)
    Q_PROPERTY(TNotifyEvent OnChanged MEMBER OnChanged)

public:
    void Create();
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
    // Makes the root join its items by "and", nesting the present ones if need be: items added from now on
    // narrow the filter.
    void JoinRootByAnd();
    void ClearItems();
    bool HasNoItems() const { return Root_->ItemCount() == 0; }
    bool HasStoredData() const;

    // Every condition is asked, also when the answer is certain: one that cannot compare its values raises
    // EVariantError, unless fcoSoftCompare takes that for no match.
    bool IsSatisfiedByRecord(int record) const;

    QString BuildCaption() const;          // for the user
    QString BuildFilterExpression() const; // for a dataset

    // What could be read before an error stays.
    void ReadFromStream(TStream& stream);
    void WriteToStream(TStream& stream) const;
    void ReadAsComponent(TStream& stream); // with the published properties
    void WriteAsComponent(TStream& stream);
    void CopyItems(const TcxFilterCriteria& source);
    virtual void CopyEvents(const TcxFilterCriteria& source);

    TVariant NormalizeValue(TVariant value) const; // as values are compared
    bool ValueIsNull(const TVariant& value) const;
    virtual void AdjustValueText(const TcxFilterCriteriaItem& item, const TVariant& value,
                                 QString& text) const;

    virtual int ItemToStreamID(const TcxFilterItemLink& item) const = 0;
    virtual TcxFilterItemLink StreamIDToItem(int id) const = 0;

protected:
    void Destroy() override;

    virtual std::unique_ptr<TcxFilterCriteriaItem> MakeItem() = 0;
    virtual void CriteriaChanged(); // once for all changes up to EndUpdate
    void PrepareOperators();
    void ApplyPendingChange();
    bool IsWrittenAlone() const { return WrittenAlone_; } // without the columns that it filters
    void ForgetChange() { Changed_ = false; }             // it was taken back
    // The change may raise; what was done until then is told as well.
    template <class F>
    void Update(F change) {
        BeginUpdate();
        InAnyCase(change, [this] { EndUpdate(); });
    }

private:
    template <class T>
    void SetValue(T& current, const T& value);
    void CollapseList(TcxFilterCriteriaItemList* list);

    std::unique_ptr<TcxFilterCriteriaItemList> Root_;
    TcxFilterCriteriaOptions Options_;
    QString DateTimeFormat_;
    QChar PercentWildcard_ = '%';
    QChar UnderscoreWildcard_ = '_';
    int LockCount_ = 0;
    bool Changed_ = false;
    bool WrittenAlone_ = false;
};

// The trimmed part of a text up to the next ";", and the position behind it.
QString ExtractSemicolonItem(const QString& text, int& position);
