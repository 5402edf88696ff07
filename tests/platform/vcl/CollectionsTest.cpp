#include "Collections.h"

#include <QStringList>
#include <gtest/gtest.h>

namespace {

class TStop : public TCollectionItem {
    Q_OBJECT

public:
    Q_INVOKABLE TStop() = default;
    void Assign(const TPersistent* source) override { SetTown(dynamic_cast<const TStop&>(*source).Town); }
    void SetTown(const QString& town) {
        Town = town;
        Changed();
    }

    QString Town;
};

class TOther : public TCollectionItem {
    Q_OBJECT

public:
    Q_INVOKABLE TOther() = default;
};

class TRoute : public TOwnedCollection {
    Q_OBJECT

public:
    QString Towns() const {
        QStringList towns;
        for (int i = 0; i < Count(); ++i)
            towns += static_cast<TStop*>(Items(i))->Town;
        return towns.join(' ');
    }
    QStringList Log;

protected:
    void Update(TCollectionItem* item) override { Log << (item ? static_cast<TStop*>(item)->Town : "all"); }
};

Owned<TRoute> NewRoute(const QStringList& towns) {
    auto route = NewOwned<TRoute>(nullptr, ClassOf<TCollectionItem>::Of<TStop>());
    for (const QString& town : towns)
        static_cast<TStop*>(route->Add())->SetTown(town);
    route->Log.clear();
    return route;
}

} // namespace

TEST(Collections, ItemsMoveByTheirIndex) {
    const auto route = NewRoute({"A", "B", "C", "D"});
    route->Items(0)->SetIndex(2);
    EXPECT_EQ(route->Towns(), "B C A D");
    route->Items(3)->SetIndex(1);
    EXPECT_EQ(route->Towns(), "B D C A");
    EXPECT_THROW(route->Items(0)->SetIndex(4), EListError);
    route->Insert(0);
    EXPECT_EQ(route->Towns(), " B D C A");
    Free(route->Items(1));
    EXPECT_EQ(route->Towns(), " D C A");
}

TEST(Collections, TellOfOneItemOrOfAll) {
    const auto route = NewRoute({"A", "B"});
    static_cast<TStop*>(route->Items(1))->SetTown("X");
    route->Delete(0);
    EXPECT_EQ(route->Log, QStringList({"X", "all"}));

    route->Log.clear();
    route->Assign(NewRoute({"P", "Q", "R"}).get());
    EXPECT_EQ(route->Towns(), "P Q R");
    EXPECT_EQ(route->Log, QStringList("all"));

    // Also when the other's items can't be taken.
    const auto others = NewOwned<TOwnedCollection>(nullptr, ClassOf<TCollectionItem>::Of<TOther>());
    others->Add();
    route->Log.clear();
    EXPECT_THROW(route->Assign(others.get()), std::bad_cast);
    EXPECT_EQ(route->Log, QStringList("all"));
}

#include "CollectionsTest.moc"
