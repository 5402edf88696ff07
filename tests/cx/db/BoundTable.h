#pragma once

#include "DbTables.h"
#include "cxDBData.h"

#include "Database.h"

// A controller whose columns are fields of a dataset. Details come in copies of their pattern, as a grid
// makes them.
class TBoundTable : public TcxDBDataController {
    Q_OBJECT

public:
    struct TLink : TcxDetailLinkObject {
        Owned<TBoundTable> Clone = NewOwned<TBoundTable>(nullptr);
    };

    QObject* ItemObject(int index) const override { return Columns_[index].get(); }
    int ItemIDOf(const QObject* item) const override { return Fields().FieldByItem(item)->FieldIndex(); }

    void AddColumns(const QStringList& names) {
        for (const QString& name : names) {
            Columns_.push_back(std::make_unique<QObject>());
            AddItem(Columns_.back().get());
            ChangeItemFieldName(CountItems() - 1, name);
        }
    }

    // The rows, of each these columns; a star before the focused one.
    QString Shown(const std::vector<int>& columns = {0, 1}) const {
        QStringList rows;
        for (int row = 0; row < RowTotal(); ++row) {
            QStringList texts;
            for (const int column : columns)
                texts += VarToStr(ValueAt(FillRowInfo(row).RecordIndex, column));
            rows += (row == CurrentRowIndex() ? "*" : "") + texts.join(':');
        }
        return rows.join(' ');
    }

    TBoundTable* Detail(int record, int relation = 0) {
        return static_cast<TBoundTable*>(Details().DetailController(record, relation));
    }

protected:
    std::unique_ptr<TcxDetailLinkObject> MakeDetailObject(TcxCustomDataRelation& relation,
                                                          int record) override {
        auto& pattern = static_cast<TBoundTable&>(*static_cast<TcxDBDataRelation&>(relation).DetailLevel());
        auto link = std::make_unique<TLink>();
        TcxDataUpdate update(*link->Clone);
        link->Clone->Assign(&pattern);
        for (int i = 0; i < pattern.CountItems(); ++i)
            link->Clone->AddColumns({pattern.FieldNameOfItem(i)});
        link->Clone->Details().RelationList().CopyFrom(pattern.Details().RelationList());
        link->Clone->LinkToRelation(&relation, record);
        update.Close();
        return link;
    }
    TcxCustomDataController* ControllerOfDetailObject(TcxDetailLinkObject* object) const override {
        return object ? static_cast<TLink*>(object)->Clone.get() : nullptr;
    }

private:
    std::vector<std::unique_ptr<QObject>> Columns_;
};

// A table in memory, shown by as many controllers as a test wants.
struct TBoundTables {
    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);

    explicit TBoundTables(const char* sql, const char* table = "t") {
        Base->Open(":memory:");
        Base->Execute(sql);
        Table->SetDatabase(Base.get());
        Table->TableName = table;
        Source->SetDataSet(Table.get());
    }

    Owned<TBoundTable> Show(const QStringList& columns, const QString& keys = {}) {
        auto table = NewOwned<TBoundTable>(nullptr);
        table->AddColumns(columns);
        table->SetKeyFieldNames(keys);
        table->SetDataSource(Source.get());
        return table;
    }
    TField& Field(const char* name) { return *Table->FieldByName(name); }
};
