#pragma once

#include "Cities.h"

// A table whose records show details in tables of its own kind, as a grid makes them: a copy of the pattern
// for each record, when it is asked for.
class TDetailTable : public TTableController {
    Q_OBJECT

public:
    struct TLink : TcxDetailLinkObject {
        ~TLink() override { --Count; }
        Owned<TDetailTable> Clone = NewOwned<TDetailTable>(nullptr);
        static inline int Count = 0; // that live
    };

    enum { Id, Value };

    void Create(TComponent* owner) override {
        TTableController::Create(owner);
        AddColumn(ValueType<TcxIntegerValueType>());
        AddColumn(ValueType<TcxIntegerValueType>());
    }
    using TTableController::Create;

    void Add(int id, int value) {
        TcxDataUpdate update(*this);
        const int record = AddNewRecord();
        ChangeValueAt(record, Id, id);
        ChangeValueAt(record, Value, value);
        update.Close();
    }
    TDetailTable* Detail(int record, int relation) {
        return static_cast<TDetailTable*>(Details().DetailController(record, relation));
    }

    // The records are known by their numbers, also when they are read anew.
    bool HasRecordKeys() const override { return true; }
    void CollectKeyFields(std::vector<const TcxCustomDataField*>& fields) const override {
        fields.push_back(Fields().FieldAt(Id));
    }

    std::function<void()> WhileMakingDetails;

protected:
    std::unique_ptr<TcxDetailLinkObject> MakeDetailObject(TcxCustomDataRelation& relation,
                                                          int record) override {
        const TcxCustomDataController& pattern = *DetailLevelController()
                                                      ->Details()
                                                      .RelationList()
                                                      .FindByItem(relation.Item())
                                                      ->DetailController();
        auto link = std::make_unique<TLink>();
        ++TLink::Count;
        TcxCustomDataRelationList& relations = link->Clone->Details().RelationList();
        relations.BeginUpdate();
        relations.CopyFrom(const_cast<TcxCustomDataController&>(pattern).Details().RelationList());
        link->Clone->LinkToRelation(&relation, record);
        relations.EndUpdate();
        if (const auto meanwhile = std::exchange(WhileMakingDetails, {}))
            meanwhile();
        return link;
    }
    TcxCustomDataController* ControllerOfDetailObject(TcxDetailLinkObject* object) const override {
        return object ? static_cast<TLink*>(object)->Clone.get() : nullptr;
    }
};

// Houses with rooms and with gardens, the rooms with chairs in their turn.
struct THouses {
    QObject Rooms, Gardens, Chairs;
    Owned<TDetailTable> Table = NewOwned<TDetailTable>(nullptr), RoomLevel = NewOwned<TDetailTable>(nullptr),
                        GardenLevel = NewOwned<TDetailTable>(nullptr),
                        ChairLevel = NewOwned<TDetailTable>(nullptr);

    THouses() {
        RoomLevel->AssignRelation(Table->Details().RelationList().AddRelation(&Rooms), true);
        GardenLevel->AssignRelation(Table->Details().RelationList().AddRelation(&Gardens), true);
        ChairLevel->AssignRelation(RoomLevel->Details().RelationList().AddRelation(&Chairs), true);
    }
};
