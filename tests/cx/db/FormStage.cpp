#include "FormStage.h"

#include "Panels.h"
#include "ScriptDesktop.h"
#include "cxCheckBoxProperties.h"
#include "cxGroupBox.h"
#include "cxTextEdit.h"

TFormStage::TFormStage(TDice& any, const TDo& handler) : Any_(any), AnyHandler_(handler) {
    OpenTowns();
    Form = New<TForm>(nullptr);
    Form->SetPosition(poDesigned);
    Form->SetBorderStyle(bsNone);
    Form->SetBounds(100, 100, 500, 400);
    AnyHandler_.HearAllOf(*Form);
    Other = Add<TEdit>({0, 380, 100, 400});
    AddBoxes();
    if (Any_(3) == 0)
        AddFilterBuilder();
    for (const int box : {0, 0, 0, 1, 1, 2, 3, 4})
        AddEdit(Boxes_[size_t(box)]);
    Form->Show();
    desktop.Process();
}

TFormStage::~TFormStage() {
    if (Any_(2))
        Free(Source);
    if (Any_(2))
        Free(Towns);
    Free(Form);
    Free(Source);
    Free(Towns);
}

void TFormStage::OpenTowns() {
    Base->Open(":memory:");
    Base->Execute("CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(20));"
                  "INSERT INTO towns VALUES (1, 'Rome'), (2, 'Oslo'), (3, 'Riga'), (12, 'Bonn')");
    Towns = New<TDbTable>(nullptr);
    Towns->SetDatabase(Base.get());
    Towns->TableName = "towns";
    Towns->SetActive(true);
    Source = New<TDataSource>(nullptr);
    Source->SetDataSet(Towns);
}

void TFormStage::AddBoxes() {
    Pages = Add<TcxPageControl>({250, 0, 500, 200});
    Pages->SetStyle(Any_(5));
    Pages->SetMultiLine(Any_(3) == 0);
    Pages->SetTabPosition(TcxTabPosition(Any_(4)));
    Pages->SetOptions(pcoGoDialog);
    Boxes_ = {Form.data()};
    for (const char* caption : {"&One", "&Two"}) {
        auto* page = New<TcxTabSheet>(Form);
        page->SetCaption(caption);
        page->SetPageControl(Pages);
        AnyHandler_.HearAllOf(*page);
        Boxes_.push_back(page);
    }
    Boxes_.push_back(Add<TcxCustomGroupBox>({0, 200, 240, 290}));
    Boxes_.push_back(Add<TPanel>({0, 290, 240, 380}));
}

void TFormStage::AddFilterBuilder() {
    Link = New<TFilterLink>(Form);
    Link->Add<TcxTextEditProperties>(7, "Name", ValueType<TcxStringValueType>());
    Link->Add<TcxTextEditProperties>(3, "Chips", ValueType<TcxIntegerValueType>());
    Link->Add<TcxCheckBoxProperties>(5, "Plays", ValueType<TcxBooleanValueType>());
    Builder = Add<TcxFilterControl>({250, 200, 500, 400});
    Builder->SetLinkComponent(Link);
    for (int i = 0; i < 3; ++i)
        Builder->AddCondition(nullptr);
}

void TFormStage::AddEdit(TWinControl* parent) {
    const auto& kinds = RegisteredEditProperties();
    const Owned<TcxCustomEditProperties> properties(kinds.ClassAt(Any_(kinds.Count())).New(nullptr));
    TcxCustomEdit* edit = properties->EditControlClass().New(Form);
    const int place = parent->ControlCount();
    edit->SetBounds(10 + place % 2 * 110, 15 + place / 2 * 30, 105, 25);
    edit->SetParent(parent);
    ChooseSettings(*edit->OwnProperties());
    edit->SetEditValue(Any_(2) ? TVariant(1) : TVariant::Null());
    AnyHandler_.HearAllOf(*edit);
    AnyHandler_.HearAllOf(*edit->OwnProperties());
    Edits_.push_back(edit);
}

// Each kind takes those that it has.
void TFormStage::ChooseSettings(TcxCustomEditProperties& properties) {
    QObject* items = properties.property("Items").value<QObject*>();
    if (auto* texts = qobject_cast<TStrings*>(items))
        texts->SetText("1\n12\nab");
    else if (auto* list = qobject_cast<TCollection*>(items))
        for (int i = 0; i < 3; ++i) {
            TCollectionItem* item = list->Add();
            item->setProperty("Caption", QString::number(i));
            item->setProperty("Description", QString::number(i));
            item->setProperty("Value", QVariant::fromValue(TVariant(i)));
        }
    const std::pair<const char*, QVariant> settings[] = {
        {"KeyFieldNames", "id"},
        {"ListFieldNames", "name"},
        {"ListSource", QVariant::fromValue(Source.data())},
        {"GridMode", Any_(2) == 0},
        {"PopupControl", QVariant::fromValue<TControl*>(Any_(2) ? Boxes_.back().data() : nullptr)},
        {"BlobEditKind", Any_(5)},
        {"EditMask", Any_(3) ? "" : "99.9;1;_"},
        {"ValidateOnEnter", Any_(3) == 0},
        {"ImmediatePost", Any_(3) == 0},
    };
    for (const auto& [name, value] : settings)
        properties.setProperty(name, value);
    if (Any_(2))
        properties.Buttons()->Add();
}

void TFormStage::ShareSettings(TcxCustomEdit& edit) {
    class TItem : public TcxEditRepositoryItem {
    public:
        explicit TItem(ClassOf<TcxCustomEditProperties> kind) : Kind_(kind) {}
        ClassOf<TcxCustomEditProperties> ItemPropertiesClass() const override { return Kind_; }

    private:
        const ClassOf<TcxCustomEditProperties> Kind_;
    };
    TcxEditRepositoryItem* item = Created(new TItem(edit.EditPropertiesClass()), Form);
    item->SetProperties(edit.OwnProperties());
    AnyHandler_.HearAllOf(*item);
    edit.SetRepositoryItem(item);
}

TcxTabSheet* TFormStage::AnyPage() const {
    return Pages && Pages->PageCount() > 0 ? Pages->Pages(Any_(Pages->PageCount())) : nullptr;
}
