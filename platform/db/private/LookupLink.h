#pragma once

#include "DataLinks.h"
#include "Variant.h"

#include <QHash>
#include <QSet>

#include <optional>

// Finds the values of a lookup field in its lookup dataset, and remembers them. When that dataset changes, it
// tells the controls that show the field which records look different.
class TLookupLink : public TDataLink {
public:
    TLookupLink(TField& field, TDataSet* dataSet);

    const TVariant& Value(); // for the record that the field reads

    void ActiveChanged() override { DataSetChanged(); }
    void DataSetChanged() override;
    void NoteLooks(const TRowChanges&) override {} // only values matter

private:
    struct TFound {
        QString Alike;             // TextOfAlike of the key
        std::optional<qint64> Row; // its id in the lookup dataset; nullopt: no row has the key
        TVariant Value = TVariant::Null();
        QSet<qint64> Records; // ids of those that show the value
    };

    TFound Find(const TVariant& key) const;
    void TakeNews();

    TField& Field_;
    QHash<QString, TFound> Found_; // by TextOfKey
    TRowChanges News_;             // the records that look different, not told yet
    Owned<TDataSource> Source_;    // destroyed before the fields above, as it calls this link then
    bool WasOpen_;
};
