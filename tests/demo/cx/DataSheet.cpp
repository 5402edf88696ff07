#include "DataSheet.h"

#include "Labels.h"
#include "cxVariants.h"

namespace {

constexpr int EditorsLeft = 430;
constexpr int EditorsWidth = 200;

constexpr const char* Tables = R"(
CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(14) NOT NULL, land VARCHAR(10), people INTEGER);
INSERT INTO towns (name, land, people) VALUES
  ('Bergen', 'Norway', 289000), ('Bremen', 'Germany', 569000), ('Brest', 'France', 139000),
  ('Kiel', 'Germany', 247000), ('Lodz', 'Poland', 664000), ('Oslo', 'Norway', 709000),
  ('Porto', 'Portugal', 232000), ('Riga', 'Latvia', 605000), ('Rome', 'Italy', 2755000),
  ('Rome', 'Georgia', 38000), ('Turku', 'Finland', 197000);
CREATE TABLE players (id INTEGER PRIMARY KEY, name VARCHAR(16) NOT NULL UNIQUE, town INTEGER REFERENCES towns,
  chips CURRENCY CHECK (chips >= 0), member BOOLEAN);
INSERT INTO players (name, town, chips, member) VALUES
  ('Anna Berg', 2, 1250, 1), ('Ben Okafor', 4, 80.5, 0), ('Carla Ruiz', 7, 2400, 1),
  ('David Lindqvist', 1, 310, 1), ('Felix Novak', 5, 0, 0), ('Greta Holm', 6, 990, 1),
  ('Hugo Marchetti', 9, 15, 1), ('Ines Faria', 7, 4100.25, 0), ('Janis Ozols', 8, 620, 1),
  ('Kaisa Virtanen', 11, 75, 0), ('Luc Moreau', 3, 1830, 1), ('Mabel Stone', 10, 540, 1);
)";

template <class T>
TField* AddField(TDbTable& table, const char* name, const char* label, int width) {
    T* field = New<T>(&table);
    field->FieldName = name;
    field->DisplayLabel = label;
    field->DisplayWidth = width;
    field->SetDataSet(&table);
    return field;
}

} // namespace

void TDataSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    SetBounds(0, 0, 720, 400);
    OpenTables();

    auto* list = AddBelowLabel<TcxLookupDBGrid>("&Players", 10, 10, 400);
    list->SetHeight(330);
    list->SetKeyFieldNames("id");
    list->SetColumnFieldNames("name;townName;chips;member");
    list->Options()->SetAnsiSort(true);
    list->DataController()->DataModeController()->SetSyncMode(true); // choosing a player moves to the record
    list->SetDataSource(PlayerSource_.get());
    Looks_.push_back(list->LookAndFeel());

    AddEditors();
    AddTroubles();
    Link_ = std::make_unique<TLink>(*this);
    Link_->SetDataSource(PlayerSource_.get());
}

void TDataSheet::Destroy() {
    Link_.reset();
    TCustomControl::Destroy();
}

void TDataSheet::Dress(TcxLookAndFeelKind kind, bool native) {
    for (TcxLookAndFeel* look : Looks_) {
        look->SetKind(kind);
        look->SetNativeStyle(native);
    }
}

// The data

Owned<TDbTable> TDataSheet::NewTable(const char* name) {
    auto table = NewOwned<TDbTable>(nullptr);
    table->SetDatabase(Base_.get());
    table->TableName = name;
    table->IndexFieldNames = "name";
    return table;
}

void TDataSheet::OpenTables() {
    Base_ = NewOwned<TDatabase>(nullptr);
    Base_->Open(Folder_.filePath("club.db"));
    Base_->Execute(Tables);
    Base_->Execute("PRAGMA foreign_keys = ON");
    Towns_ = NewTable("towns");
    Towns_->SetActive(true);
    Players_ = NewTable("players");
    AddField<TIntegerField>(*Players_, "id", "", 4);
    AddField<TField>(*Players_, "name", "Name", 14);
    AddField<TIntegerField>(*Players_, "town", "", 4);
    AddField<TField>(*Players_, "townName", "Town", 8)->SetLookup({"town", Towns_.get(), "id", "name"});
    static_cast<TFloatField*>(AddField<TBCDField>(*Players_, "chips", "Chips", 9))->Currency = true;
    AddField<TBooleanField>(*Players_, "member", "Member", 6);
    Players_->SetActive(true);
    for (const auto& [source, table] :
         {std::pair(&PlayerSource_, Players_.get()), {&TownSource_, Towns_.get()}}) {
        *source = NewOwned<TDataSource>(nullptr);
        (*source)->SetDataSet(table);
    }
}

// The combo box holds the player that is shown, so that any other can be chosen there.
void TDataSheet::ShowState() {
    Find_->SetEditValue(Players_->FieldByName("id")->Value());
    for (TcxButton* button : EditingButtons_)
        button->SetEnabled(Players_->IsEditing());
}

// The controls

// Its name is its caption.
template <class T>
T* TDataSheet::Add(const QString& caption, const TRect& bounds) {
    T* control = New<T>(this);
    control->SetName(QString(caption).remove('&').remove(' ').remove('-'));
    control->SetBoundsRect(bounds);
    control->SetParent(this);
    return control;
}

template <class T>
T* TDataSheet::AddBelowLabel(const QString& caption, int left, int top, int width) {
    T* control = Add<T>(caption, TRect::Bounds(left, top + 18, width, 21));
    auto* label = New<TLabel>(this);
    label->SetText(caption);
    label->SetBounds(left, top, width, 16);
    label->SetFocusControl(control);
    label->SetParent(this);
    return control;
}

TcxCheckBox* TDataSheet::AddCheckBox(const QString& caption, int top) {
    auto* box = Add<TcxCheckBox>(caption, TRect::Bounds(EditorsLeft, top, 280, 21));
    box->SetText(caption);
    Looks_.push_back(box->Style()->LookAndFeel());
    return box;
}

TcxButton* TDataSheet::AddButton(const QString& caption, int column, const std::function<void()>& press) {
    auto* button = Add<TcxButton>(caption, TRect::Bounds(EditorsLeft + 70 * column, 245, 64, 25));
    button->SetText(caption);
    button->OnClick = [press](QObject*) { press(); };
    Looks_.push_back(button->LookAndFeel());
    return button;
}

TcxLookupComboBox* TDataSheet::AddLookup(const QString& caption, int top, TDataSource* source,
                                         const QString& fields) {
    auto* combo = AddBelowLabel<TcxLookupComboBox>(caption, EditorsLeft, top, EditorsWidth);
    combo->Properties()->SetListSource(source);
    combo->Properties()->SetListFieldNames(fields);
    combo->Properties()->SetKeyFieldNames("id");
    combo->Properties()->ListOptions()->SetAnsiSort(true);
    combo->Properties()->SetPopupWidth(280);
    combo->Properties()->SetPopupSizeable(true);
    return combo;
}

void TDataSheet::AddEditors() {
    Find_ = AddLookup("&Find", 10, PlayerSource_.get(), "name;townName");
    Find_->Properties()->OnEditValueChanged = [this](QObject*) {
        const TVariant id = Find_->EditValue();
        if (!VarIsNull(id) && !VariantsCompareEqual(id, Players_->FieldByName("id")->Value()))
            Players_->Locate("id", id);
    };
    auto* name = AddBelowLabel<TcxTextEdit>("&Name", EditorsLeft, 65, EditorsWidth);
    TcxLookupComboBox* town = AddLookup("&Town", 110, TownSource_.get(), "name;land;people");
    auto* chips = AddBelowLabel<TcxCurrencyEdit>("&Chips", EditorsLeft, 155, EditorsWidth);
    TcxCheckBox* member = AddCheckBox("&Member", 205);
    for (TcxCustomEdit* edit : std::initializer_list<TcxCustomEdit*>{Find_, name, town, chips})
        Looks_.push_back(edit->Style()->LookAndFeel());
    Edits_.SetDataSource(PlayerSource_.get());
    Edits_.Bind(name, "name");
    Edits_.Bind(town, "town");
    Edits_.Bind(chips, "chips");
    Edits_.Bind(member, "member");

    EditingButtons_ = {AddButton("&Save", 0, [this] { Players_->Post(); }),
                       AddButton("&Undo", 1, [this] { Players_->Cancel(); })};
    AddButton("N&ew", 2, [this, name] {
        Players_->Append();
        name->SetFocus();
    });
    AddButton("&Delete", 3, [this] { Players_->Delete(); });
}

// What can go wrong with a file, to be tried out
void TDataSheet::AddTroubles() {
    TcxCheckBox* readOnly = AddCheckBox("The file is &read-only", 290);
    readOnly->Properties()->OnChange = [this, readOnly](QObject*) {
        Base_->Execute(readOnly->Checked() ? "PRAGMA query_only = ON" : "PRAGMA query_only = OFF");
    };
    TcxCheckBox* locked = AddCheckBox("&Another program writes into it", 315);
    locked->Properties()->OnChange = [this, locked](QObject*) {
        OtherProgram_.reset();
        if (!locked->Checked())
            return;
        OtherProgram_ = NewOwned<TDatabase>(nullptr);
        OtherProgram_->Open(Folder_.filePath("club.db"));
        OtherProgram_->Execute("BEGIN IMMEDIATE");
    };
}
