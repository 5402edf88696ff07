#pragma once

#include "DataLinks.h"
#include "Variant.h"

#include <QHash>
#include <QSet>

#include <optional>

// What a lookup field finds in another dataset. It hears of that as a control does, and tells those that show
// the field which records look different.
class TLookupLink : public TDataLink {
public:
    TLookupLink(TField& field, TDataSet* dataSet);

    const TVariant& Value(); // for the record that the field reads

    void ActiveChanged() override { DataSetChanged(); }
    void DataSetChanged() override;
    void NoteLooks(const TRowChanges&) override {} // it reads values

private:
    struct TFound {
        QString Alike;             // of keys that would find the same
        std::optional<qint64> Row; // nothing: none has the key
        TVariant Value = TVariant::Null();
        QSet<qint64> Records; // that show it
    };

    TFound Find(const TVariant& key) const;
    void TakeNews();

    TField& Field_;
    QHash<QString, TFound> Found_; // by keys
    TRowChanges News_;             // the records that look different, though nobody has heard of it
    Owned<TDataSource> Source_;    // the first to go: it tells its links
    bool WasOpen_;
};
