#include "HtmlReader.h"

namespace {

constexpr int MaxTables = 10; // within each other

const TSymbols CellEnds{SymEndTable, SymTd,      SymEndTd,      SymTr,  SymEndTr,   SymTh,
                        SymEndTh,    SymCaption, SymEndCaption, SymCol, SymColGroup};

TAlignCode VAlignOf(const TAttributeList& attributes, TAlignCode otherwise) {
    static const QHash<QString, TAlignCode> codes{
        {"top", acTop}, {"baseline", acTop}, {"middle", acMiddle}, {"bottom", acBottom}};
    return codes.value(attributes.ValueOf(SymVAlign).toLower(), otherwise);
}

} // namespace

// Builds one table from its tags.
class THtmlReader::TTableReader {
public:
    explicit TTableReader(THtmlReader& reader)
        : R_(reader), Outer_(*reader.Cell_), NoBreak_(reader.Context_.NoBreak),
          ListLevel_(reader.ListLevel_) {}

    void Read();

private:
    void Begin();
    void ReadCell();
    void TakeColumns(int row);
    void BeginRow(const TAttributeList& attributes);
    void EndRow();
    void FinishCell();
    void ReadCaption();
    void ReadColumns();
    void ReadStray();
    void End();

    const TColSpec* ColumnOf(int column) const;

    THtmlReader& R_;
    TCellBasic& Outer_;
    const bool NoBreak_;
    const int ListLevel_;
    TAttributeList Attributes_;

    std::unique_ptr<TTableBlock> Block_;
    std::unique_ptr<TBlock> Caption_;
    bool CaptionOnTop_ = true;
    std::unique_ptr<TCellList> Row_;
    std::unique_ptr<TCellObj> Cell_;
    TAlignCode RowAlign_ = acMiddle;
    int OutsideRow_ = 0; // marks of the open elements
    int InRow_ = 0;
    bool InColumns_ = true;       // no cell has come yet
    std::vector<int> TakenUntil_; // the first row in which each column with a COL is free again
    int Column_ = 0;
};

void THtmlReader::ReadTable() {
    if (TableDepth_ >= MaxTables || TooDeep())
        return Next();
    ++TableDepth_;
    ++Depth_;
    TTableReader(*this).Read();
    --Depth_;
    --TableDepth_;
    Next();
}

void THtmlReader::TTableReader::Begin() {
    R_.EndOpenLink();
    R_.FinishSection();
    Attributes_ = R_.Scan_.Attributes();
    const TAlignCode align = AlignmentFromName(R_.Styles_.Top().TextAlign());
    R_.Open(QStringLiteral("table"));
    auto table = std::make_unique<ThtmlTable>(R_.Context_, Attributes_);
    Block_ = std::make_unique<TTableBlock>(R_.Context_, Outer_, std::move(table), Attributes_, align);
    OutsideRow_ = R_.Styles_.Mark();
    R_.Next();
}

void THtmlReader::TTableReader::Read() {
    Begin();
    while (true) {
        switch (R_.Symbol()) {
        case SymEof:
        case SymEndTable:
        case SymEndCaption: // of the caption that this table stands in
            return End();
        case SymTd:
        case SymTh:
            ReadCell();
            break;
        case SymEndTd:
        case SymEndTh:
            FinishCell();
            R_.Next();
            break;
        case SymTr:
            R_.EndOpenLink();
            EndRow();
            BeginRow(R_.Scan_.Attributes());
            R_.Next();
            break;
        case SymEndTr:
            R_.EndOpenLink();
            EndRow();
            R_.Next();
            break;
        case SymCaption:
            ReadCaption();
            break;
        case SymCol:
        case SymColGroup:
            ReadColumns();
            break;
        default:
            ReadStray();
        }
    }
}

void THtmlReader::TTableReader::BeginRow(const TAttributeList& attributes) {
    OutsideRow_ = R_.Styles_.Mark();
    R_.Open(QStringLiteral("tr"), attributes);
    InRow_ = R_.Styles_.Mark();
    R_.ApplyAlign(attributes);
    Row_ = std::make_unique<TCellList>(R_.Context_, attributes);
    RowAlign_ = VAlignOf(attributes, acMiddle);
    Column_ = 0;
}

void THtmlReader::TTableReader::EndRow() {
    if (!Row_)
        return;
    FinishCell();
    Block_->Table().AddRow(std::move(Row_));
    R_.CloseSince(OutsideRow_);
}

// What COL says about the column; null without a COL.
const TColSpec* THtmlReader::TTableReader::ColumnOf(int column) const {
    const auto& specs = Block_->Table().ColSpecs();
    return column < int(specs.size()) ? &specs[size_t(column)] : nullptr;
}

void THtmlReader::TTableReader::ReadCell() {
    const TAttributeList attributes = R_.Scan_.Attributes();
    const bool isHeader = R_.Symbol() == SymTh;
    InColumns_ = false;
    R_.EndOpenLink();
    R_.ListLevel_ = 0;
    if (Row_) {
        FinishCell();
        R_.CloseSince(InRow_);
    } else {
        BeginRow({});
    }

    R_.Open(isHeader ? QStringLiteral("th") : QStringLiteral("td"), attributes);
    TProperties& style = R_.Styles_.Top();
    TAlignCode vAlign = VAlignOf(attributes, RowAlign_);
    const int row = int(Block_->Table().Rows().size());
    while (Column_ < int(TakenUntil_.size()) && TakenUntil_[size_t(Column_)] > row)
        ++Column_;
    const TColSpec* column = ColumnOf(Column_);
    if (column && !column->Align.isEmpty())
        style.AssignIfUnset(spTextAlign, column->Align);
    if (column && column->VAlign != acNone)
        vAlign = column->VAlign;
    R_.ApplyAlign(attributes);
    if (style.TextAlign() == QLatin1String("none"))
        style.SetValue(spTextAlign, isHeader ? QStringLiteral("center") : QStringLiteral("left"));

    Cell_ = std::make_unique<TCellObj>(R_.Context_, attributes, vAlign);
    if (column)
        TakeColumns(row);
    R_.Cell_ = &Cell_->Content();
    R_.Context_.NoBreak = Cell_->SpecWidth.Pixels() == 0 && attributes.Find(SymNoWrap);
    R_.Scan_.SkipBlanks();
    R_.Next();
    R_.ReadBody(CellEnds);
}

// A cell spans only as many of the columns with a COL as are free side by side.
void THtmlReader::TTableReader::TakeColumns(int row) {
    TakenUntil_.resize(Block_->Table().ColSpecs().size());
    const int first = Column_;
    while (Column_ - first < Cell_->ColSpan && Column_ < int(TakenUntil_.size()) &&
           TakenUntil_[size_t(Column_)] <= row)
        TakenUntil_[size_t(Column_++)] = row + Cell_->RowSpan;
    Cell_->ColSpan = Column_ - first;
}

void THtmlReader::TTableReader::FinishCell() {
    R_.FinishSection();
    if (Cell_) {
        Cell_->Content().DropLastBottomMargin();
        Row_->AddCell(std::move(Cell_));
    }
    R_.Cell_ = &Outer_;
}

void THtmlReader::TTableReader::ReadCaption() {
    const TAttributeList attributes = R_.Scan_.Attributes();
    R_.EndOpenLink();
    R_.Context_.NoBreak = false;
    FinishCell();
    if (const TAttribute* align = attributes.Find(SymAlign))
        CaptionOnTop_ = align->Value.compare(QLatin1String("bottom"), Qt::CaseInsensitive) != 0;
    R_.Open(QStringLiteral("caption"));
    if (!Caption_)
        Caption_ = std::make_unique<TBlock>(R_.Context_, Outer_, attributes);
    R_.Cell_ = &Caption_->Content();
    R_.Next();
    R_.ReadBody(CellEnds);
    R_.FinishSection();
    R_.Close(QStringLiteral("caption"));
    R_.Cell_ = &Outer_;
    R_.Take(SymEndCaption);
}

void THtmlReader::TTableReader::ReadColumns() {
    const auto readSpec = [&](TColSpec spec, int& span) {
        for (const TAttribute& attribute : R_.Scan_.Attributes()) {
            const TAlignCode code = AlignmentFromName(attribute.Value);
            if (attribute.Symbol == SymAlign && (code == acMiddle || code >= acLeft)) {
                spec.Align = code == acMiddle ? QStringLiteral("center") : attribute.Value.toLower();
            } else if (attribute.Symbol == SymVAlign && code >= acTop && code <= acBottom) {
                spec.VAlign = code;
            } else if (attribute.Symbol == SymSpan) {
                span = std::clamp(attribute.Number, 1, 100);
            } else if (attribute.Symbol == SymWidth) {
                spec.Width = TSpecWidth::FromAttribute(attribute);
            }
        }
        return spec;
    };
    TColSpec group;
    int span = 1;
    if (R_.Symbol() == SymColGroup) {
        group = readSpec({}, span);
        R_.Scan_.SkipBlanks();
        R_.Next();
    }
    while (R_.Symbol() == SymCol) {
        span = 1;
        const TColSpec spec = readSpec(group, span);
        constexpr size_t mostColumns = 1000;
        for (int i = 0; InColumns_ && i < span && Block_->Table().ColSpecs().size() < mostColumns; ++i)
            Block_->Table().AddColSpec(spec);
        R_.Scan_.SkipBlanks();
        R_.Next();
    }
    R_.Take(SymEndColGroup);
}

// Content between the cells is shown above the table.
void THtmlReader::TTableReader::ReadStray() {
    const bool isNothing = R_.Symbol() == SymText && R_.Scan_.Text().Text() == QLatin1String(" ");
    if (isNothing || R_.Symbol() == SymOtherTag)
        return R_.Next();
    FinishCell();
    R_.ReadBody(CellEnds);
    R_.FinishSection();
}

void THtmlReader::TTableReader::End() {
    R_.EndOpenLink();
    EndRow();
    FinishCell();
    R_.CloseSince(OutsideRow_);
    if (Caption_)
        Outer_.AddSection(std::make_unique<TTableAndCaptionBlock>(std::move(Block_), std::move(Caption_),
                                                                  CaptionOnTop_, Attributes_));
    else
        Outer_.AddSection(std::move(Block_));
    R_.Close(QStringLiteral("table"));
    R_.Context_.NoBreak = NoBreak_;
    R_.ListLevel_ = ListLevel_;
}
