#pragma once

#include "cxValuePools.h"

#include <QObject>

#include <functional>
#include <set>

class TcxCustomDataController;
class TcxCustomDataField;
class TcxCustomDataRelationList;
class TcxValueDef;

// One kind of details that the records of a master have: a level of a grid.
class TcxCustomDataRelation {
public:
    TcxCustomDataRelation(TcxCustomDataRelationList& list, QObject* item) : List_(list), Item_(item) {}
    virtual ~TcxCustomDataRelation(); // the controllers that it links lose their master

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
    friend class TcxCustomDataController;

    TcxCustomDataRelationList& List_;
    QObject* Item_;
    TcxCustomDataController* DetailController_ = nullptr;
    std::set<TcxCustomDataController*> Linked_; // also clones that are still being made
};

// What the view made to show the details of one record.
class TcxDetailLinkObject {
public:
    virtual ~TcxDetailLinkObject() = default;
};

struct TcxDetailInfoObject {
    std::unique_ptr<TcxDetailLinkObject> LinkObject;
    bool HasChildren = false;
    int Round = 0; // of questions in which HasChildren was the answer
};

// The state of one master record's details. The record owns it.
class TcxDetailObject : public TcxRecordObject {
public:
    explicit TcxDetailObject(TcxCustomDataRelationList& list);
    ~TcxDetailObject() override;

    bool HasLinkObject(int relation) const; // -1: of any relation
    void ClearInfo(int relation);           // -1: of all

    int ActiveRelation = -1;
    bool Expanded = false;
    std::vector<TcxDetailInfoObject> Infos; // by relation

private:
    TcxCustomDataRelationList& List_;
};

class TcxCustomDataRelationList {
public:
    explicit TcxCustomDataRelationList(TcxCustomDataController& controller) : Controller_(controller) {}
    ~TcxCustomDataRelationList();
    TcxCustomDataRelationList(const TcxCustomDataRelationList&) = delete;
    TcxCustomDataRelationList& operator=(const TcxCustomDataRelationList&) = delete;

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

    TcxDetailObject* DetailObjectOfRecord(int record);    // made when there are details; else null
    TcxDetailObject* KnownDetailObject(int record) const; // only when it was made before
    bool HasLinkObject(int record, int relation) const;   // -1: of any relation
    bool ClearDetailInfo(int record, int relation);
    bool NoDetailsLinked() const;
    void FieldRemoved(const TcxCustomDataField* field);

    // Visits only the detail objects that exist, not every record. The visitor may free them.
    void ForEachDetailObject(const std::function<void(TcxDetailObject& details)>& visit);
    void ForEachLinkObject(const std::function<void(TcxDetailLinkObject& object, int relation)>& visit);

private:
    friend class TcxDetailObject;

    const TcxValueDef* DetailDef() const; // null when there is no field

    TcxCustomDataController& Controller_;
    TcxCustomDataField* DetailField_ = nullptr; // where each record keeps its detail object
    std::vector<std::unique_ptr<TcxCustomDataRelation>> Relations_;
    std::set<TcxDetailObject*> DetailObjects_;
    int LockCount_ = 0;
};
