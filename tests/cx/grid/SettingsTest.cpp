// Nothing that is set gets lost, neither in a copy nor in a form's text: each stored setting is changed, one
// at a time, and looked for in both.

#include "AnyHandler.h"
#include "Collections.h"
#include "FormText.h"
#include "FormValues.h"
#include "GridFixture.h"
#include "Menus.h"
#include "Pictures.h"
#include "StringLists.h"
#include "cxEditRepositoryItems.h"
#include "cxGridBandedTableView.h"
#include "cxGridCardView.h"
#include "cxGridViews.h"
#include "cxVariants.h"

namespace {

TPersistent* PartOf(const QVariant& value) {
    return qobject_cast<TPersistent*>(value.value<QObject*>());
}

// A part that other settings lie in, not a value.
bool HasSettings(TPersistent* part) {
    return part && !qobject_cast<TComponent*>(part) && !qobject_cast<TStrings*>(part) &&
           !qobject_cast<TPicture*>(part) && !qobject_cast<TGraphic*>(part);
}

// A setting within an object: "Options.Filtering", "Buttons.0.Width".
struct TSetting {
    TPersistent* Holder = nullptr; // null: there is no such part
    QByteArray Name;

    static TSetting At(TPersistent* object, const QString& path) {
        QStringList names = path.split('.');
        const QByteArray last = names.takeLast().toLatin1();
        for (const QString& name : names) {
            auto* items = qobject_cast<TCollection*>(object);
            if (items && name == "0")
                object = items->Count() > 0 ? items->Items(0) : nullptr;
            else if (object)
                object = PartOf(object->property(name.toLatin1()));
        }
        return {object, last};
    }

    QVariant Read() const { return Holder ? Holder->property(Name) : QVariant(); }

    QByteArray FullName() const { return Holder->metaObject()->className() + ('.' + Name); }

    // Comparable between forms: objects by what they hold or are.
    QVariant Value() const {
        const QVariant value = Read();
        TPersistent* part = PartOf(value);
        if (IsEvent(value.metaType()))
            return static_cast<const TEventBase*>(value.constData())->Assigned();
        if (const auto* strings = qobject_cast<TStrings*>(part))
            return strings->ToStringList();
        if (const auto* picture = qobject_cast<TPicture*>(part))
            return picture->Empty() ? QByteArray() : picture->Graphic()->SaveToBytes();
        if (const auto* graphic = qobject_cast<TGraphic*>(part))
            return graphic->Empty() ? QByteArray() : graphic->SaveToBytes();
        if (value.metaType() == QMetaType::fromType<TVariant>()) // whose kinds don't all compare
            return QVariantList{int(value.value<TVariant>().Kind()), VarToStr(value.value<TVariant>())};
        if (ObjectClass(value.metaType()))
            return QByteArray(part ? part->metaObject()->className() : "none");
        return value;
    }
};

bool IsStored(TPersistent* object, const QString& path) {
    const QStringList names = path.split('.');
    for (int i = 1; i <= names.size(); ++i)
        if (const TSetting part = TSetting::At(object, names.mid(0, i).join('.'));
            !part.Holder->StoresProperty(part.Name))
            return false;
    return true;
}

// The properties up to this one are those of all components, or of all controls.
int CommonProperties(TPersistent* object) {
    for (const QMetaObject* common : {&TcxControl::staticMetaObject, &TComponent::staticMetaObject})
        if (object->metaObject()->inherits(common))
            return common->propertyCount();
    return TPersistent::staticMetaObject.propertyCount();
}

// All that a form's text may hold of the object, parts within parts. Collections get an item.
void ListSettings(TPersistent* object, const QString& place, QStringList& paths) {
    const QMetaObject* metaObject = object->metaObject();
    for (int i = CommonProperties(object); i < metaObject->propertyCount(); ++i) {
        const QMetaProperty property = metaObject->property(i);
        if (metaObject->indexOfProperty(property.name()) != i || !property.isStored())
            continue;
        if (QByteArray(property.name()).endsWith("Events")) // only kept for old forms
            continue;
        const QString path = place + property.name();
        if (TPersistent* part = PartOf(property.read(object)); HasSettings(part))
            ListSettings(part, path + '.', paths);
        else
            paths << path;
    }
    if (auto* items = qobject_cast<TCollection*>(object)) {
        if (items->Count() == 0)
            items->Add();
        ListSettings(items->Items(0), place + "0.", paths);
    }
}

// An enumeration takes only its own numbers.
bool Takes(QMetaType type, int number) {
    const QMetaObject* scope = type.metaObject();
    const int index = scope ? scope->indexOfEnumerator(QByteArray(type.name()).split(':').last()) : -1;
    return index < 0 || scope->enumerator(index).isFlag() || scope->enumerator(index).valueToKey(number);
}

// Values to try in place of another: not every setting takes all of them.
QVariantList OthersThan(const QVariant& value, const TForm& form) {
    const QMetaType type = value.metaType();
    QVariantList others;
    if (const QMetaObject* objectClass = ObjectClass(type)) {
        for (TComponent* component : form.Components())
            if (component->metaObject()->inherits(objectClass))
                others << QVariant(type, &component);
    } else if (type == QMetaType::fromType<TColor>()) {
        others << QVariant::fromValue(clRed) << QVariant::fromValue(clBlue);
    } else if (type == QMetaType::fromType<TShortCut>()) {
        others << QVariant::fromValue(TextToShortCut("Ctrl+D"));
    } else if (type == QMetaType::fromType<TVariant>()) {
        others << QVariant::fromValue(TVariant(1)) << QVariant::fromValue(TVariant("x"));
    } else if (type.flags() & QMetaType::IsEnumeration || QByteArray(type.name()).startsWith("QFlags")) {
        for (const int number : {0, 1, 2})
            if (Takes(type, number))
                others << QVariant(type, &number);
    } else if (type.id() == QMetaType::Bool) {
        others << !value.toBool();
    } else if (type.id() == QMetaType::QString) {
        others << value.toString() + '1' << "TcxMaskEditProperties"
               << "TJPEGImage";
    } else if (type.id() == QMetaType::QChar) {
        others << QChar('x');
    } else {
        for (const int number : {1, -1, 7})
            others << value.toDouble() + number;
        for (QVariant& other : others)
            other.convert(type);
    }
    return others;
}

} // namespace

class SettingsTest : public GridTest {
protected:
    using TMake = std::function<TComponent*()>;

    SettingsTest() {
        RegisterStandardPictures();
        InitGridViews();
    }

    // With what settings may name.
    void MakeFullForm() {
        MakeForm();
        AddComponents<TcxStyle, TPopupMenu, TcxEditStyleController, TcxEditRepository, TImageList, TButton,
                      TAction, TcxEditRepositoryTextItem, TcxGridTableViewStyleSheet,
                      TcxGridBandedTableViewStyleSheet, TcxGridCardViewStyleSheet>();
    }
    template <class... T>
    void AddComponents() {
        (New<T>(Form.get())->SetName("The" + QString(T::staticMetaObject.className())), ...);
    }

    bool Change(const TSetting& setting) {
        const QVariant old = setting.Value();
        QVariant value = setting.Read();
        TPersistent* part = PartOf(value);
        QImage image(3, 2, QImage::Format_RGB32);
        image.fill(Qt::red);
        const auto bitmap = NewOwned<TBitmap>();
        bitmap->SetImage(image);
        if (IsEvent(value.metaType())) {
            Handler.Hear(*static_cast<TEventBase*>(value.data()));
            setting.Holder->setProperty(setting.Name, value);
        } else if (auto* strings = qobject_cast<TStrings*>(part)) {
            strings->Add("1");
        } else if (qobject_cast<TPicture*>(part) || qobject_cast<TGraphic*>(part)) {
            part->Assign(bitmap.get());
        } else {
            for (const QVariant& other : OthersThan(value, *Form))
                try {
                    setting.Holder->setProperty(setting.Name, other);
                    if (setting.Value() != old)
                        break;
                } catch (const Exception&) { // not this one
                }
        }
        return setting.Value() != old;
    }

    // The largest part around the setting that can be copied.
    static bool Copy(TPersistent& source, TPersistent& target, const QString& path) {
        const QStringList names = path.split('.');
        for (int depth = 0; depth < names.size(); ++depth) {
            const QString part = names.mid(0, depth).join('.') + (depth ? ".x" : "x");
            try {
                TSetting::At(&target, part).Holder->Assign(TSetting::At(&source, part).Holder);
                return true;
            } catch (const EConvertError&) {
            }
        }
        return false;
    }

    // In a form that is written and read.
    QVariant ValueInForm(const QString& path) const {
        const auto form = NewOwned<TForm>(nullptr);
        try {
            ReadFormText(WriteFormText(Form.get()), form.get());
        } catch (const Exception& error) {
            return error.Message();
        }
        return TSetting::At(form->FindComponent("Subject"), path).Value();
    }

    void TryEachSetting(const TMake& make) {
        MakeFullForm();
        QStringList paths;
        ListSettings(make(), {}, paths);
        for (const QString& path : paths) {
            MakeFullForm();
            TComponent* object = make();
            object->SetName("Subject");
            SCOPED_TRACE((object->metaObject()->className() + ("." + path)).toStdString());
            QStringList all;
            ListSettings(object, {}, all); // gives its collections their items, too
            const TSetting setting = TSetting::At(object, path);
            const bool changed = Change(setting);
            if (!IsStored(object, path))
                continue;
            EXPECT_TRUE(changed || Fixed.contains(setting.Name)) << "has no other value";
            if (!changed)
                continue;
            const QVariant value = setting.Value();
            if (!IsEvent(setting.Read().metaType())) { // which forms keep by their handler's name
                EXPECT_EQ(ValueInForm(path), value) << "in a form";
            }
            TComponent* copy = make();
            if (Copy(*object, *copy, path))
                EXPECT_EQ(TSetting::At(copy, path).Value() == value, !NotCopied.contains(setting.FullName()))
                    << "in a copy";
            else
                EXPECT_FALSE(path.contains('.')) << "can't be copied";
        }
    }

    std::vector<TMake> Editors() {
        std::vector<TMake> makers;
        for (int i = 0; i < RegisteredEditProperties().Count(); ++i)
            makers.push_back([this, i] {
                const Owned<TcxCustomEditProperties> properties(
                    RegisteredEditProperties().ClassAt(i).New(nullptr));
                TcxCustomEdit* edit = properties->EditControlClass().New(Form.get());
                edit->SetParent(Form.get());
                return edit;
            });
        return makers;
    }

    // Views, their items and a level
    std::vector<TMake> GridParts() {
        std::vector<TMake> makers;
        for (const auto type : {ClassOf<TcxCustomGridTableView>::Of<TcxGridTableView>(),
                                ClassOf<TcxCustomGridTableView>::Of<TcxGridBandedTableView>(),
                                ClassOf<TcxCustomGridTableView>::Of<TcxGridCardView>()}) {
            makers.push_back([this, type] {
                TcxCustomGridTableView* view = MakeView(type);
                view->CreateItem()->SetName(view->Name() + "Item");
                return view;
            });
            makers.push_back([this, type] { return MakeView(type)->CreateItem(); });
        }
        makers.push_back(
            [this] { return MakeView(ClassOf<TcxCustomGridTableView>::Of<TcxGridTableView>())->Level(); });
        return makers;
    }
    TcxCustomGridTableView* MakeView(ClassOf<TcxCustomGridTableView> type) {
        Grid = Add<TcxGrid>({0, 0, 400, 300});
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(Grid);
        TcxCustomGridTableView* view = type.New(Form.get());
        view->SetParentComponent(Grid);
        level->SetGridView(view);
        if (auto* banded = qobject_cast<TcxGridBandedTableView*>(view))
            for (int i = 0; i < 2; ++i)
                banded->Bands()->Add();
        int number = int(Form->Components().size());
        for (TComponent* part : std::initializer_list<TComponent*>{Grid, level, view})
            part->SetName(QStringLiteral("Part%1").arg(++number));
        return view;
    }

    static void SetAllNumbers(TPersistent& object, int number) {
        QStringList paths;
        ListSettings(&object, {}, paths);
        for (const QString& path : paths) {
            const TSetting setting = TSetting::At(&object, path);
            try {
                if (setting.Holder && setting.Read().metaType().id() == QMetaType::Int)
                    setting.Holder->setProperty(setting.Name, number);
            } catch (const Exception&) { // it allows less
            }
        }
    }

    // Those that allow no other value here.
    const QSet<QByteArray> Fixed{"ColIndex",   "GridView",       "ItemIndex", "MaxLength",
                                 "Properties", "RepositoryItem", "RowIndex"};
    // Which each object has for itself.
    const QSet<QByteArray> NotCopied{"TcxCheckBoxProperties.DisplayChecked",
                                     "TcxCheckBoxProperties.DisplayGrayed",
                                     "TcxCheckBoxProperties.DisplayUnchecked",
                                     "TcxRadioGroupItem.Tag",
                                     "TcxImageComboBoxItem.Tag",
                                     "TcxGridDataController.Options"};
    TAnyHandler Handler;
};

TEST_F(SettingsTest, OfEditors) {
    for (const TMake& make : Editors())
        TryEachSetting(make);
}

TEST_F(SettingsTest, OfGrids) {
    for (const TMake& make : GridParts())
        TryEachSetting(make);
}

// Forms may say any number.
TEST_F(SettingsTest, ShowWithTheLargestNumbers) {
    for (const TMake& make : GridParts())
        for (const int number : {std::numeric_limits<int>::max(), std::numeric_limits<int>::min()}) {
            MakeFullForm();
            SetAllNumbers(*make(), number);
            for (TComponent* component : Form->Components())
                if (auto* view = qobject_cast<TcxCustomGridTableView*>(component))
                    view->DataController()->ChangeStoredRecordCount(5);
            Form->Show();
            desktop.Process();
        }
}
