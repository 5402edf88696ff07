#pragma once

#include "cxValuePools.h"

#include <QObject>

class TcxCustomDataController;
class TcxCustomDataField;
class TcxCustomDataRelationList;

// One kind of details that the records of a master have: a level of a grid.
class TcxCustomDataRelation {
public:
    TcxCustomDataRelation(TcxCustomDataRelationList& list, QObject* item) : List_(list), Item_(item) {}
    virtual ~TcxCustomDataRelation() = default;

    TcxCustomDataRelationList& List() const { return List_; }
    TcxCustomDataController& OwnerController() const; // the master
    QObject* Item() const { return Item_; }
    int RelationIndex() const;

    // The pattern for the details of every record; null when none is linked.
    TcxCustomDataController* DetailController() const { return DetailController_; }
    void SetDetailController(TcxCustomDataController* controller) { DetailController_ = controller; }

    void NotifyChanged();
    virtual void FieldRemoved(const TcxCustomDataField* field) { Q_UNUSED(field) }
    virtual void AssignRelation(const TcxCustomDataRelation& source) { Q_UNUSED(source) }

private:
    TcxCustomDataRelationList& List_;
    QObject* Item_;
    TcxCustomDataController* DetailController_ = nullptr;
};

// What the view made to show the details of one record.
class TcxDetailLinkObject {
public:
    virtual ~TcxDetailLinkObject() = default;
};

struct TcxDetailInfoObject {
    std::unique_ptr<TcxDetailLinkObject> LinkObject;
    enum { Unknown, No, Yes } HasChildren = Unknown;
};

// The state of one master record's details. The record owns it.
class TcxDetailObject : public TcxRecordObject {
public:
    int ActiveRelation = -1;
    bool Expanded = false;
    std::vector<std::unique_ptr<TcxDetailInfoObject>> Infos; // by relation
};

class TcxCustomDataRelationList {
public:
    explicit TcxCustomDataRelationList(TcxCustomDataController& controller) : Controller_(controller) {}
    ~TcxCustomDataRelationList();

    TcxCustomDataController& Controller() const { return Controller_; }

    int RelationCount() const { return int(Relations_.size()); }
    TcxCustomDataRelation* RelationAt(int index) const { return Relations_[index].get(); }
    TcxCustomDataRelation* FindByItem(const QObject* item) const;
    int IndexOf(const TcxCustomDataRelation* relation) const;

    TcxCustomDataRelation* AddRelation(QObject* item);
    void FreeRelation(TcxCustomDataRelation* relation);
    void Clear();
    void CopyFrom(const TcxCustomDataRelationList& source);
    void BeginUpdate() { ++LockCount_; }
    void EndUpdate();
    void Changed(TcxCustomDataRelation* relation);

    TcxDetailObject* DetailObjectOfRecord(int record);  // made when there are details; else null
    bool HasLinkObject(int record, int relation) const; // -1: of any relation
    bool ClearDetailInfo(int record, int relation);
    bool NoDetailsLinked() const;
    void FieldRemoved(const TcxCustomDataField* field);

private:
    TcxCustomDataController& Controller_;
    TcxCustomDataField* DetailField_ = nullptr; // where each record keeps its detail object
    std::vector<std::unique_ptr<TcxCustomDataRelation>> Relations_;
    int LockCount_ = 0;
};
