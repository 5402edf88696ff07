#pragma once

#include "cxDataRelations.h"

// What the records of a controller show beneath them: each the details of one relation, in a controller that
// is made when it is asked for.
class TcxDataControllerDetails {
public:
    explicit TcxDataControllerDetails(TcxCustomDataController& controller) : Controller_(controller) {}

    TcxCustomDataRelationList& RelationList();

    int ShownDetailRelation(int record);
    void SelectDetailRelation(int record, int relation);
    bool IsDetailExpanded(int record);
    bool ExpandDetails(int record, bool expand); // false when nothing changed
    void CollapseEveryDetail();

    bool DetailRecordsExist(int record, int relation);
    TcxDetailLinkObject* DetailObjectOf(int record, int relation); // made when it is missing
    bool HasDetailObjectOf(int record, int relation);
    TcxCustomDataController* DetailController(int record, int relation);
    // What shows the details of a record can be taken before the records are read again, and given back
    // afterwards.
    std::unique_ptr<TcxDetailLinkObject> TakeLasting(int record, int relation); // null: it can't be kept
    void GiveBack(int record, int relation, std::unique_ptr<TcxDetailLinkObject> object);
    void ClearDetailLinkObject(int record, int relation);
    void ClearAllDetailLinks();

    // The details that are open for this relation, of all masters that have it.
    using TCloneVisitor = std::function<void(TcxCustomDataController& clone)>;
    static void VisitDetailPath(const TcxCustomDataRelation& relation, const TCloneVisitor& visit);

    // For the other parts of the controller.
    using TLinkedCloneVisitor = std::function<void(TcxCustomDataController& clone, int relation)>;
    void ForEachClone(const TLinkedCloneVisitor& visit); // a clone holds the details of one record
    bool IsMakingDetailObject() const { return MakingDetailObject_; }
    void ResetDetailHasChildren();
    void ForgetRelationClones(TcxCustomDataRelation& relation);
    void ClearDetailsOf(const QObject* item); // also in the details of details
    TcxCustomDataController* FindDetailLevel(const QObject* item);
    void FieldRemoved(const TcxCustomDataField* field);
    void RecordInserted(int record);
    void RecordDeleted(int record);
    void RecordMoved(int record, int to);
    void FreeRelations() { Relations_.reset(); }

private:
    int PlaceAfterSaving(int record); // -1: it has gone
    TcxDetailLinkObject* AddDetailObject(int record, int relation);

    TcxCustomDataController& Controller_;
    std::unique_ptr<TcxCustomDataRelationList> Relations_;
    bool MakingDetailObject_ = false;
    int Round_ = 1; // of questions which records have details; a new one forgets all answers
    bool IsRoundAsked_ = false;
};
