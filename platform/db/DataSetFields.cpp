#include "DataSets.h"

#include "Database.h"
#include "FilterParser.h"
#include "TableRows.h"
#include "Text.h"

// The fields, and the filter that names them.

static TField* NewFieldFor(TFieldType type, TComponent* owner) {
    switch (type) {
    case ftInteger:
    case ftLargeint:
    case ftAutoInc:
        return New<TIntegerField>(owner);
    case ftFloat:
    case ftCurrency:
        return New<TFloatField>(owner);
    case ftBCD:
        return New<TBCDField>(owner);
    case ftBoolean:
        return New<TBooleanField>(owner);
    case ftDate:
    case ftTime:
    case ftDateTime:
        return New<TDateTimeField>(owner);
    case ftString:
    case ftMemo:
    case ftBlob:
    case ftGraphic:
    case ftUnknown:
        break;
    }
    return New<TField>(owner);
}

void TDataSet::AddField(TField* field) {
    if (std::exchange(DefaultFields_, false))
        for (TField* each : std::exchange(Fields_, {}))
            Free(each);
    DefaultFields_ = false;
    Fields_.push_back(field);
}

void TDataSet::RemoveField(TField* field) {
    std::erase(Fields_, field);
    DefaultFields_ |= Fields_.empty();
}

void TDataSet::BindFields(const std::vector<TDbColumn>& columns) {
    if (DefaultFields_)
        MakeDefaultFields(columns);
    for (TField* field : Fields_) {
        field->Column_ = -1;
        if (field->Link_)
            continue;
        const TDbColumn* column = FindColumn(columns, field->FieldName);
        if (!column)
            throw EDatabaseError(QString("Field '%1' not found").arg(field->FieldName));
        field->Column_ = int(column - columns.data());
        field->DataType_ = column->Type;
        field->Size_ = column->Size;
        field->HoldsNull_ = column->HoldsNull;
    }
}

void TDataSet::MakeDefaultFields(const std::vector<TDbColumn>& columns) {
    if (std::equal(columns.begin(), columns.end(), Fields_.begin(), Fields_.end(),
                   [](const TDbColumn& column, const TField* field) {
                       return column.Name == field->FieldName && column.Type == field->DataType_ &&
                              column.Size == field->Size_;
                   }))
        return;
    for (TField* field : std::exchange(Fields_, {}))
        Free(field);
    for (const TDbColumn& column : columns) {
        TField* field = NewFieldFor(column.Type, this);
        field->FieldName = column.Name;
        field->Required = column.Required;
        field->ReadOnly = column.Computed;
        field->DisplayWidth = column.Size > 0 ? column.Size : field->DisplayWidth;
        if (auto* number = qobject_cast<TFloatField*>(field))
            number->Currency = column.Type == ftCurrency;
        field->DataSet_ = this;
        Fields_.push_back(field);
    }
    DefaultFields_ = true;
    for (TDataLink* link : Links(/*all*/ true))
        link->Unheard_ |= TDataLink::Anew;
}

TVariant TDataSet::ColumnValue(int column) const {
    const int place = ReadPlace();
    if (column < 0 || place < 0 || place >= ShownCount())
        return TVariant::Null();
    const bool isEdited = IsEditing() && place == Cursor_ && !VarIsEmpty(Edited_[column]);
    return isEdited ? Edited_[column] : Rows_->Value(RowAt(place), column);
}

bool TDataSet::HasOtherTypes(int column) const {
    return Rows_ && column >= 0 && Rows_->HasOtherTypes(column);
}

TField* TDataSet::FindField(const QString& name) const {
    const auto field = std::find_if(Fields_.begin(), Fields_.end(),
                                    [&](const TField* each) { return SameName(each->FieldName, name); });
    return field == Fields_.end() ? nullptr : *field;
}

TField* TDataSet::FieldByName(const QString& name) const {
    if (TField* field = FindField(name))
        return field;
    throw EDatabaseError(QString("Field '%1' not found").arg(name));
}

std::vector<TField*> TDataSet::GetFieldList(const QString& names) const {
    std::vector<TField*> fields;
    for (const QString& name : names.split(';', Qt::SkipEmptyParts))
        fields.push_back(FieldByName(name.trimmed()));
    return fields;
}

// The filter

TSqlCondition TDataSet::FilterCondition(const TFilter& filter, const std::vector<TDbColumn>& columns) const {
    const auto findColumn = [&](const QString& name) -> const TDbColumn* {
        const auto isName = [&](const QString& own) { return !own.isEmpty() && SameName(own, name); };
        for (const TField* field : Fields_)
            if (field->HasColumn() && (isName(field->FieldName) || isName(field->Origin)))
                return &columns[field->Column_];
        return nullptr;
    };
    const bool ignoreCase = filter.Options.testFlag(foCaseInsensitive);
    TSqlCondition condition = ParseFilter(filter.Text, findColumn, ignoreCase);
    return filter.On && !filter.Text.isEmpty() ? condition : TSqlCondition();
}

void TDataSet::ApplyFilter(const TFilter& filter) {
    if (filter == Filter_)
        return;
    if (!Active()) {
        Filter_ = filter;
        return;
    }
    const TSqlCondition condition = FilterCondition(filter, Rows_->Source().Columns);
    if (!CheckBrowseMode())
        return;
    const bool showsOthers = Filter_.On || filter.On;
    if (showsOthers) {
        const qint64 id = IdAt(Cursor_);
        Rows_->SetFilter(condition);
        try {
            Rows_->ReadAfter(*Rows_);
        } catch (...) {
            Rows_->SetFilter(FilterCondition(Filter_, Rows_->Source().Columns));
            throw;
        }
        StandAt(std::max(Rows_->RowOf(id), 0));
    }
    Filter_ = filter;
    if (showsOthers)
        Tell();
}
