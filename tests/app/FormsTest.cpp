// Whatever is set of any component that a form's text can name, a form that is written and read again has it.

#include "Forms.h"
#include "Collections.h"
#include "Dice.h"
#include "FormText.h"
#include "FormValues.h"
#include "ImageLists.h"
#include "Pictures.h"
#include "StringLists.h"
#include "Variant.h"
#include "cxGridCustomTableView.h"

#include <QMetaEnum>

#include <gtest/gtest.h>

namespace {

// What components may stand on, follow and refer to.
constexpr auto Surroundings = R"(
object Form: TForm
  object Panel: TPanel
    object Pages: TPageControl
      object Page: TTabSheet
      end
    end
    object Tabs: TcxPageControl
      object Tab: TcxTabSheet
      end
    end
    object Grid: TcxGrid
    end
  end
  object Table: TcxGridTableView
  end
  object Bands: TcxGridBandedTableView
  end
  object Cards: TcxGridCardView
  end
  object DBTable: TcxGridDBTableView
  end
  object Menu: TPopupMenu
  end
  object Images: TImageList
  end
  object Actions: TActionList
    object Action: TAction
    end
  end
  object Editors: TcxEditRepository
    object TextItem: TcxEditRepositoryTextItem
    end
  end
  object Controller: TcxEditStyleController
  end
  object Styles: TcxStyleRepository
    object Style: TcxStyle
    end
  end
end
)";

std::vector<ClassOf<TComponent>> RegisteredClasses() {
    std::vector<ClassOf<TComponent>> classes;
    for (int type = QMetaType::User + 1; QMetaType::isRegistered(type); ++type) {
        const QMetaObject* found = QMetaType(type).metaObject();
        if (found && found->constructorCount() > 0 && !found->inherits(&TForm::staticMetaObject) &&
            !QByteArray(found->className()).contains("Custom")) // whose descendants publish more
            if (const auto component = ClassOf<TComponent>::FromMetaObject(found))
                classes.push_back(component);
    }
    std::ranges::sort(classes, {}, &ClassOf<TComponent>::Name);
    return classes;
}

Owned<TForm> ReadForm(const QString& text) {
    Owned<TForm> form = NewOwned<TForm>(nullptr);
    ReadFormText(text, form.get());
    return form;
}

// A form with a component of the class, called Subject, at the first place that takes it.
QString FormWith(ClassOf<TComponent> subjectClass) {
    const Owned<TForm> form = ReadForm(Surroundings);
    std::vector<TComponent*> places(form->Components().begin(), form->Components().end());
    places.push_back(form.get());
    TComponent* subject = subjectClass.New(form.get());
    subject->SetName("Subject");
    for (TComponent* place : places) {
        const auto* holder = qobject_cast<TWinControl*>(place);
        const bool isPage = subject->inherits("TTabSheet") || subject->inherits("TcxTabSheet");
        const auto* view = qobject_cast<TcxCustomGridTableView*>(place);
        if (view && view->ItemClass() != subjectClass)
            continue;
        if (qobject_cast<TControl*>(subject) && !isPage &&
            !(holder && holder->ControlStyle().testFlag(csAcceptsControls)))
            continue;
        if (isPage && !place->inherits(subject->inherits("TTabSheet") ? "TPageControl" : "TcxPageControl"))
            continue;
        try {
            subject->SetParentComponent(place);
        } catch (const Exception&) {
            continue;
        }
        const QString text = WriteFormText(form.get());
        if (subject->GetParentComponent() == place && text.contains("Subject"))
            return text;
    }
    return WriteFormText(form.get());
}

TPersistent* ObjectOf(const QVariant& value) {
    return qobject_cast<TPersistent*>(value.value<QObject*>());
}

bool IsComponent(QMetaType type) {
    return ObjectClass(type) && ObjectClass(type)->inherits(&TComponent::staticMetaObject);
}

// A published property, or the number of a collection's items.
struct TSetting {
    TPersistent* Object;
    QMetaProperty Property;
    QString Place; // "Options.Filtering", "Buttons[0].Width"
};

bool Says(const TPersistent* object, const char* name, const char* value) {
    const QVariant own = object ? object->property(name) : QVariant();
    return own.isValid() && !ObjectClass(own.metaType()) && ToFormValue(own).Text == value;
}

// What follows from other settings, or is for others to say.
bool IsDerived(const TPersistent* object, const QByteArray& name) {
    static constexpr QByteArrayView ofActions[] = {"Caption", "Checked",    "Enabled",  "HelpContext", "Hint",
                                                   "State",   "ImageIndex", "ShortCut", "Visible"};
    const auto isAligned = [&](const char* one, const char* other) {
        return Says(object, "Align", "alClient") || Says(object, "Align", one) ||
               Says(object, "Align", other);
    };
    const auto is = [&](const char* setting) { return object->property(setting).toBool(); };
    const bool isSize = name == "Width" || name == "Height";
    const bool isPage = object->inherits("TTabSheet") || object->inherits("TcxTabSheet");
    return name == "Constraints" || // count when the control is sized again
           (name == "Width" && isAligned("alTop", "alBottom")) ||
           (name == "Height" && isAligned("alLeft", "alRight")) ||
           (isSize && (is("AutoSize") || is("IntegralHeight"))) ||
           (isPage && (isSize || name == "Left" || name == "Top" || name == "Visible")) ||
           (ObjectOf(object->property("Action")) &&
            std::ranges::find(ofActions, name) != std::end(ofActions)) ||
           (name == "Text" &&
            Says(ObjectOf(object->property("Properties")), "DropDownListStyle", "lsFixedList"));
}

void ListSettings(TPersistent* object, const QString& place, std::vector<TSetting>& settings) {
    const QMetaObject* metaObject = object->metaObject();
    for (int i = TPersistent::staticMetaObject.propertyOffset(); i < metaObject->propertyCount(); ++i) {
        const QMetaProperty property = metaObject->property(i);
        const QByteArray name = property.name();
        if (metaObject->indexOfProperty(name) != i || !property.isStored() || name == "Name" ||
            IsEvent(property.metaType()) || IsDerived(object, name))
            continue;
        TPersistent* part = ObjectOf(property.read(object));
        if (part && !object->StoresProperty(name))
            continue;
        settings.push_back({object, property, place + name});
        if (part && !IsComponent(property.metaType()))
            ListSettings(part, place + name + '.', settings);
    }
    if (auto* items = qobject_cast<TCollection*>(object)) {
        settings.push_back({items, {}, place + "Count"});
        for (int i = 0; i < items->Count(); ++i)
            ListSettings(items->Items(i), QStringLiteral("%1[%2].").arg(place.chopped(1)).arg(i), settings);
    }
}

// Comparable between forms. What isn't the object's own may come from elsewhere.
QString ValueOf(const TSetting& setting) {
    if (!setting.Property.isValid())
        return QString::number(static_cast<TCollection*>(setting.Object)->Count());
    if (!setting.Object->StoresProperty(setting.Property.name()))
        return "not its own";
    const QVariant value = setting.Property.read(setting.Object);
    TPersistent* part = ObjectOf(value);
    if (const auto* strings = qobject_cast<TStrings*>(part))
        return strings->ToStringList().join('|');
    if (const auto* picture = qobject_cast<TPicture*>(part))
        return picture->Empty() ? "empty" : picture->Graphic()->SaveToBytes().toHex();
    if (const auto* graphic = qobject_cast<TGraphic*>(part))
        return graphic->Empty() ? "empty" : graphic->SaveToBytes().toHex();
    if (const auto* component = qobject_cast<TComponent*>(part))
        return component->Name();
    if (ObjectClass(value.metaType()))
        return part ? part->metaObject()->className() : "none";
    const TFormValue form = ToFormValue(value);
    return QStringLiteral("%1 %2 %3 %4")
        .arg(form.Text, form.Items.join('|'), form.Bytes.toHex())
        .arg(form.Number, 0, 'g', 17);
}

// Changes settings at random, and tells what it did.
class TChanges {
public:
    TChanges(TForm& form, int seed) : Form_(form), Any_(seed) {}

    QStringList Log;

    void Change(const char* name, int count) {
        for (; count > 0; --count) {
            std::vector<TSetting> settings;
            ListSettings(Form_.FindComponent(name), {}, settings);
            const TSetting setting = settings[Any_(int(settings.size()))];
            const QString place = QStringLiteral("%1.%2").arg(name, setting.Place);
            try {
                Change(setting);
                Log << place + " = " + ValueOf(setting).left(60);
            } catch (const Exception& error) { // then the old value stays
                Log << place + ": " + error.Message();
            }
        }
    }

private:
    template <class T, size_t Count>
    T OneOf(const T (&values)[Count]) {
        return values[Any_(Count)];
    }

    void Change(const TSetting& setting);
    QVariant AnyValue(QMetaType type, const QByteArray& name);
    QVariant AnyEnumerator(QMetaType type);

    TForm& Form_;
    TDice Any_;
};

void TChanges::Change(const TSetting& setting) {
    if (auto* items = setting.Property.isValid() ? nullptr : static_cast<TCollection*>(setting.Object)) {
        if (Any_(3) == 0)
            items->Clear();
        else if (items->Count() < 3)
            items->Add();
        return;
    }
    const QMetaType type = setting.Property.metaType();
    TPersistent* part = IsComponent(type) ? nullptr : ObjectOf(setting.Property.read(setting.Object));
    if (auto* strings = qobject_cast<TStrings*>(part)) {
        if (Any_(4) == 0)
            strings->Clear();
        else
            strings->Add(QString::number(Any_(5)));
    } else if (qobject_cast<TPicture*>(part) || qobject_cast<TGraphic*>(part)) {
        QImage image(2 + 2 * Any_(3), 1 + Any_(3), QImage::Format_RGB32);
        image.fill(Qt::red);
        const auto bitmap = NewOwned<TBitmap>();
        if (Any_(4) > 0)
            bitmap->SetImage(image);
        part->Assign(bitmap.get());
    } else if (setting.Property.isWritable() && !part) {
        setting.Property.write(setting.Object, AnyValue(type, setting.Property.name()));
    }
}

QVariant TChanges::AnyValue(QMetaType type, const QByteArray& name) {
    static constexpr int numbers[] = {0, 1, -1, 2, 3, 5, 7, 10, 15, 20, 50, 99, 100, 200};
    if (IsComponent(type)) {
        std::vector<TComponent*> fitting{nullptr};
        std::ranges::copy_if(Form_.Components(), std::back_inserter(fitting),
                             [&](const TComponent* c) { return ObjectClass(type)->cast(c); });
        TComponent* chosen = fitting[Any_(int(fitting.size()))];
        return QVariant(type, &chosen);
    }
    if (type == QMetaType::fromType<TColor>())
        return QVariant::fromValue(OneOf({clRed, clBlue, clWindow, clBtnFace, clDefault, clNone, clBlack}));
    if (type == QMetaType::fromType<TVariant>())
        return QVariant::fromValue(
            OneOf<TVariant>({TVariant::Null(), 0, 1, true, false, 2.5, "", "x", "1", 99}));
    if (type == QMetaType::fromType<bool>())
        return Any_(2) == 1;
    if (type == QMetaType::fromType<QChar>())
        return OneOf<QChar>({u'x', u'1', u' ', u'*'});
    if (name.endsWith("ShortCut"))
        return FromFormValue({.Kind = TFormValue::TKind::Text, .Text = OneOf({"", "Ctrl+D"})}, type);
    if (name.endsWith("PropertiesClassName"))
        return OneOf({"", "TcxMaskEditProperties", "TcxButtonEditProperties", "TcxSpinEditProperties",
                      "TcxBlobEditProperties", "TcxCalcEditProperties", "TcxDateEditProperties",
                      "TcxColorComboBoxProperties", "TcxMRUEditProperties", "TcxTrackBarProperties"});
    if (name.endsWith("GraphicClassName"))
        return OneOf({"", "TBitmap", "TJPEGImage"});
    if (type == QMetaType::fromType<QString>())
        return OneOf({"", "a", "1", "It's\r\non", " ", "0.00", "a;b", "&x", "99"});
    if (type.flags() & QMetaType::IsEnumeration || QByteArray(type.name()).startsWith("QFlags"))
        return AnyEnumerator(type);
    QVariant value = OneOf(numbers) + (type == QMetaType::fromType<double>() && Any_(3) == 0 ? 0.5 : 0.0);
    value.convert(type);
    return value;
}

QVariant TChanges::AnyEnumerator(QMetaType type) {
    const QByteArray name = QByteArray(type.name()).replace("QFlags<", "").replace(">", "").split(':').last();
    const QMetaObject* scope = type.metaObject();
    const QMetaEnum values = scope->enumerator(scope->indexOfEnumerator(name));
    int value = values.value(Any_(values.keyCount()));
    if (values.isFlag())
        for (int more = Any_(4); more > 0; --more)
            value ^= values.value(Any_(values.keyCount()));
    return QVariant(type, &value);
}

// The settings that differ.
QStringList Compare(const TForm& before, const TForm& after) {
    std::vector<TSetting> expected, actual;
    ListSettings(before.FindComponent("Subject"), {}, expected);
    ListSettings(after.FindComponent("Subject"), {}, actual);
    QStringList differences;
    for (size_t i = 0; i < std::min(expected.size(), actual.size()); ++i)
        if (expected[i].Place != actual[i].Place)
            return differences << expected[i].Place + " became " + actual[i].Place;
        else if (ValueOf(expected[i]) != ValueOf(actual[i]))
            differences << QStringLiteral("%1 was %2, is %3")
                               .arg(expected[i].Place, ValueOf(expected[i]).left(80),
                                    ValueOf(actual[i]).left(80));
    return differences;
}

TEST(FormsTest, ComeBackAsTheyWere) {
    constexpr int rounds = 4;
    for (const ClassOf<TComponent> subjectClass : RegisteredClasses()) {
        const QString start = FormWith(subjectClass);
        for (int seed = 0; seed < rounds; ++seed) {
            const Owned<TForm> form = ReadForm(start);
            TChanges changes(*form, seed);
            changes.Change("Subject", 6);
            for (const char* name : {"Panel", "Images", "Action", "Actions", "TextItem", "Controller",
                                     "Style"}) // what it follows
                changes.Change(name, 1);
            changes.Change("Subject", 6);
            const QString text = WriteFormText(form.get());
            const Owned<TForm> copy = ReadForm(text);
            EXPECT_EQ(Compare(*form, *copy).join('\n').toStdString(), "")
                << subjectClass.Name().toStdString() << ", seed " << seed << ":\n"
                << changes.Log.join('\n').toStdString() << '\n'
                << text.toStdString();
        }
    }
}

// What a new object has, but this one wouldn't have by itself.
TEST(FormsTest, KeepWhatLooksUsual) {
    struct TCase {
        const char* Class;
        QString Settings;
        const char* Name;
        int Value;
    };
    std::vector<TCase> cases{
        {"TcxTrackBar", "Properties.Min = 5 Properties.Max = 5", "Properties.Max", 5},
        {"TcxTrackBar", "Properties.ReadOnly = True Position = 3", "Position", 3},
        {"TcxProgressBar", "Properties.Min = 5 Properties.Max = 5", "Properties.Max", 5}};
    for (int height = 10; height < 25; ++height) { // one is that of a line
        const QString settings = QStringLiteral("Style = lbOwnerDrawFixed ItemHeight = %1").arg(height);
        cases.push_back({"TListBox", settings, "ItemHeight", height});
        cases.push_back({"TcxListBox", "List" + settings, "ItemHeight", height});
    }
    for (const TCase& c : cases) {
        const QString text =
            QStringLiteral("object Form: TForm object Subject: %1 %2 end end").arg(c.Class, c.Settings);
        const Owned<TForm> copy = ReadForm(WriteFormText(ReadForm(text).get()));
        const TPersistent* object = copy->FindComponent("Subject");
        const QList<QByteArray> names = QByteArray(c.Name).split('.');
        if (names.size() > 1)
            object = ObjectOf(object->property(names.front()));
        EXPECT_EQ(object->property(names.back()).toInt(), c.Value) << text.toStdString();
    }
}

} // namespace
