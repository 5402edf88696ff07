#include "Asking.h"
#include "ClassOf.h"
#include "Events.h"

#include <QStringList>
#include <gtest/gtest.h>

namespace {

class TEngineRoom : public TPersistent {
    Q_OBJECT

public:
    Q_INVOKABLE TEngineRoom() = default;
    void Create() { Part = MakePart(); }
    virtual QString MakePart() { return "plain"; }

    Q_INVOKABLE void Closing(QObject* sender, bool& allow) {
        Sender = sender;
        allow = false;
    }
    Q_INVOKABLE void Wrong(bool allow) { Q_UNUSED(allow) }

    QString Part;
    QObject* Sender = nullptr;
};

class TSteamRoom : public TEngineRoom {
    Q_OBJECT

public:
    Q_INVOKABLE TSteamRoom() = default;
    QString MakePart() override { return "steam"; }
};

class TBrokenRoom : public TEngineRoom {
    Q_OBJECT

public:
    Q_INVOKABLE TBrokenRoom() = default;
    static inline int Alive = 0;
    QString MakePart() override {
        ++Alive;
        throw EInvalidOperation("no parts");
    }
    void Destroy() override { --Alive; }
};

} // namespace

TEST(Objects, BaseMakesThePartOfTheDerivedClass) {
    EXPECT_EQ(NewOwned<TSteamRoom>()->Part, "steam");
    const auto steam = ClassOf<TEngineRoom>::Of<TSteamRoom>();
    const Owned<TEngineRoom> room(steam.New());
    EXPECT_EQ(room->Part, "steam");
    EXPECT_EQ(steam.Name(), "TSteamRoom");
    EXPECT_FALSE(ClassOf<TSteamRoom>::FromMetaObject(&TEngineRoom::staticMetaObject));
}

TEST(Objects, HalfMadeObjectIsDestroyed) {
    EXPECT_THROW(New<TBrokenRoom>(), EInvalidOperation);
    EXPECT_EQ(TBrokenRoom::Alive, 0);
}

TEST(Objects, ReleaseLaterWaitsForItsOwnMessage) {
    auto* room = New<TEngineRoom>();
    const DestroyGuard guard(room);
    {
        TReleaseScope message;
        ReleaseLater(room);
        { TReleaseScope nestedLoop; }
        EXPECT_FALSE(guard.Fired());
    }
    EXPECT_TRUE(guard.Fired());
}

TEST(Objects, WhatIsReleasedByTheReleasedGoesToo) {
    class TTenant : public TPersistent {
    public:
        void Destroy() override { ReleaseLater(Room); }
        TPersistent* Room = nullptr;
    };
    auto* tenant = New<TTenant>();
    tenant->Room = New<TEngineRoom>();
    const DestroyGuard guard(tenant->Room);
    {
        TReleaseScope message;
        ReleaseLater(tenant);
    }
    EXPECT_TRUE(guard.Fired());
}

// A house with rooms: none of them goes while a handler of another runs, and what is going tells nobody.
TEST(Events, HandlersFindTheWholeTogether) {
    class THouse : public TPersistent {
    public:
        const TPersistent* Whole() const override { return this; }
    };
    class TRoom : public TPersistent {
    public:
        TPersistent* GetOwner() const override { return House; }
        bool GoesAfterHandlers() const override { return true; }
        THouse* House = nullptr;
    };
    const auto house = NewOwned<THouse>();
    const QPointer<TRoom> hall = New<TRoom>(), kitchen = New<TRoom>();
    hall->House = kitchen->House = house.get();
    const DestroyGuard guard(hall);
    int calls = 0;
    const TNotifyEvent event = [&](QObject*) {
        ++calls;
        TReleaseScope nestedLoop;
        Free(hall);
    };
    {
        TReleaseScope message;
        event(kitchen);
        EXPECT_TRUE(guard.Fired());
        EXPECT_TRUE(hall);
        event(hall);
    }
    EXPECT_FALSE(hall);
    EXPECT_EQ(calls, 1);
    Free(kitchen);
    EXPECT_FALSE(kitchen);

    // What is part of nothing goes at once.
    const QPointer<TRoom> shed = New<TRoom>();
    const TNotifyEvent other = [&](QObject*) { Free(shed); };
    const TAsking working(nullptr);
    other(nullptr);
    EXPECT_FALSE(shed);
}

TEST(Events, MethodAnswersThroughItsReference) {
    const auto room = NewOwned<TEngineRoom>();
    using TCloseQuery = TEvent<QObject*, bool&>;
    const TCloseQuery query(room.get(), "Closing");
    bool allow = true;
    query(room.get(), allow);
    EXPECT_FALSE(allow);
    EXPECT_EQ(room->Sender, room.get());
    EXPECT_TRUE(query == TCloseQuery(room.get(), "Closing"));
    EXPECT_FALSE(TCloseQuery(room.get(), "Wrong").Assigned());
}

TEST(Events, HandlerMayReplaceItselfOrBeGone) {
    TNotifyEvent event;
    QStringList log;
    event = [&](QObject*) {
        event = nullptr;
        log << "once";
    };
    event(nullptr);
    event(nullptr);
    EXPECT_EQ(log, QStringList("once"));

    auto* room = New<TEngineRoom>();
    const TEvent<QObject*, bool&> query(room, "Closing");
    Free(room);
    bool allow = true;
    query(nullptr, allow);
    EXPECT_TRUE(allow);
}

#include "ObjectsTest.moc"
