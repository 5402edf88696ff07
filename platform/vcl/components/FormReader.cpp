#include "FormReader.h"

#include "Bitmap.h"
#include "Pictures.h"
#include "Program.h"
#include "StringLists.h"

#include <map>

namespace {

// The names that an object's DefineProperties takes are taken off the list.
class TDefinedPropertyReader : public TFormFiler {
public:
    explicit TDefinedPropertyReader(std::vector<TFormProperty>& properties) : Properties_(properties) {}

    void DefineProperty(const QString& name, const std::function<void(const TFormValue&)>& read,
                        const std::function<TFormValue()>&, bool) override {
        const auto found = std::ranges::find(Properties_, name, &TFormProperty::Name);
        if (found == Properties_.end())
            return;
        const TFormValue value = found->Value;
        Properties_.erase(found);
        read(value);
    }

private:
    std::vector<TFormProperty>& Properties_;
};

} // namespace

void TFormFiler::SkipProperties(const QStringList& names) {
    for (const QString& name : names)
        DefineProperty(
            name, [](const TFormValue&) {}, nullptr, /*hasData*/ false);
}

void TFormReader::At(const QString& place, const std::function<void()>& step) {
    try {
        step();
    } catch (const Exception& error) {
        throw EReadError(QStringLiteral("Error reading %1: %2").arg(place, error.Message()));
    }
}

void TFormReader::Begin(TComponent* component) {
    component->State_ |= csLoading;
    Created_.push_back(component);
}

void TFormReader::Read(const TFormObject& form) {
    At(form.Name + ".ClassName", [&] {
        if (!Root_->inherits(form.Class.toLatin1()))
            throw EConvertError(
                QStringLiteral("%1 is no %2").arg(Root_->metaObject()->className(), form.Class));
    });
    RootName_ = form.Name;
    At(form.Name + ".Name", [&] {
        // There may be several forms of one class.
        QString name = form.Name;
        const auto taken = [&] {
            const TComponent* same = Root_->Owner() ? Root_->Owner()->FindComponent(name) : nullptr;
            return same && same != Root_;
        };
        for (int number = 1; taken(); ++number)
            name = QStringLiteral("%1_%2").arg(form.Name).arg(number);
        Root_->SetName(name);
    });
    ReadObject(Root_, form);
}

void TFormReader::ReadObject(TComponent* component, const TFormObject& object) {
    component->State_ |= csReading;
    ReadProperties(component, object.Name + '.', object.Properties);
    component->State_ &= ~TComponentState(csReading);
    for (const TFormObject& child : object.Children)
        ReadChild(component, child);
}

TComponent* TFormReader::AddChild(TComponent* parent, ClassOf<TComponent> childClass, const QString& name) {
    TComponent* component = nullptr;
    At(name + ".ClassName", [&] { component = childClass.New(Root_); });
    Begin(component);
    At(name + ".Name", [&] { component->SetName(name); });
    At(name + ".Parent", [&] { component->SetParentComponent(parent); });
    return component;
}

void TFormReader::ReadChild(TComponent* parent, const TFormObject& object) {
    const auto childClass = ClassOf<TComponent>::FromMetaObject(FindClass(object.Class));
    At(object.Name + ".ClassName", [&] {
        if (!childClass)
            throw EConvertError(QStringLiteral("Class %1 not found").arg(object.Class));
    });
    ReadObject(AddChild(parent, childClass, object.Name), object);
}

// In the order in which the class declares them.
void TFormReader::ReadProperties(TPersistent* object, const QString& place,
                                 const std::vector<TFormProperty>& properties) {
    const QMetaObject* metaObject = object->metaObject();
    std::map<int, std::vector<TFormProperty>> declared;
    std::vector<TFormProperty> others;
    for (const TFormProperty& property : properties) {
        const int index = metaObject->indexOfProperty(property.Name.section('.', 0, 0).toLatin1());
        if (index < TPersistent::staticMetaObject.propertyOffset())
            others.push_back(property);
        else
            declared[index].push_back(property);
    }

    for (const auto& [index, assigned] : declared) {
        std::vector<TFormProperty> within;
        for (const TFormProperty& property : assigned)
            if (const qsizetype dot = property.Name.indexOf('.'); dot >= 0)
                within.push_back({property.Name.mid(dot + 1), property.Value});
            else
                ReadProperty(object, metaObject->property(index), place + property.Name, property.Value);
        if (!within.empty())
            ReadWithin(object, metaObject->property(index), place, within);
    }

    if (others.empty())
        return;
    TDefinedPropertyReader filer(others);
    At(place + others.front().Name, [&] { object->DefineProperties(filer); });
    if (!others.empty())
        At(place + others.front().Name,
           [] { throw EConvertError(QStringLiteral("Property does not exist")); });
}

void TFormReader::ReadWithin(TPersistent* object, const QMetaProperty& property, const QString& place,
                             const std::vector<TFormProperty>& properties) {
    const QString name = place + property.name();
    auto* part = ObjectClass(property.metaType())
                     ? qobject_cast<TPersistent*>(property.read(object).value<QObject*>())
                     : nullptr;
    At(name + '.' + properties.front().Name, [&] {
        if (!part)
            throw EConvertError(QStringLiteral("%1 has no properties").arg(property.name()));
    });
    ReadProperties(part, name + '.', properties);
}

void TFormReader::ReadProperty(TPersistent* object, const QMetaProperty& property, const QString& place,
                               const TFormValue& value) {
    const QMetaType type = property.metaType();
    const QMetaObject* objectClass = ObjectClass(type);
    static constexpr const char* sizes[] = {"Width", "Height", "ClientWidth", "ClientHeight"};
    if (object == Root_ &&
        std::ranges::any_of(sizes, [&](const char* size) { return property.name() == QLatin1String(size); }))
        Sizes_.push_back({object, property, place, value, {}});
    if (IsEvent(type))
        Events_.push_back({object, property, place, value, {}});
    else if (objectClass && objectClass->inherits(&TComponent::staticMetaObject))
        References_.push_back({object, property, place, value, {}});
    else if (objectClass && objectClass->inherits(&TCollection::staticMetaObject))
        ReadCollection(qobject_cast<TCollection*>(property.read(object).value<QObject*>()), place, value);
    else
        At(place, [&] {
            if (objectClass)
                ReadPart(object, property, value);
            else if (!property.write(object, FromFormValue(value, type)))
                throw EConvertError(QStringLiteral("Property cannot be set"));
        });
}

void TFormReader::ReadCollection(TCollection* collection, const QString& place, const TFormValue& value) {
    if (!collection || value.Kind != TFormValue::TKind::Collection)
        At(place, [] { throw EConvertError(QStringLiteral("Invalid property value")); });
    collection->BeginUpdate();
    collection->Clear();
    for (const std::vector<TFormProperty>& properties : value.Collection) {
        TCollectionItem* item = collection->Add();
        ReadProperties(item, QStringLiteral("%1[%2].").arg(place).arg(item->Index()), properties);
    }
    At(place, [&] { collection->EndUpdate(); });
}

// An object that the component keeps: a list of texts or a picture.
void TFormReader::ReadPart(TPersistent* object, const QMetaProperty& property, const TFormValue& value) {
    if (auto* strings = qobject_cast<TStrings*>(property.read(object).value<QObject*>())) {
        if (value.Kind != TFormValue::TKind::Strings)
            throw EConvertError(QStringLiteral("Invalid property value"));
        strings->BeginUpdate();
        strings->Clear();
        strings->AddStrings(value.Items);
        strings->EndUpdate();
        return;
    }
    const Owned<TPersistent> part(
        ClassOf<TPersistent>::FromMetaObject(ObjectClass(property.metaType())).New());
    if (auto* picture = qobject_cast<TPicture*>(part.get()))
        picture->LoadFromBytes(PictureBytes(value));
    else if (auto* graphic = qobject_cast<TGraphic*>(part.get()))
        graphic->LoadFromBytes(PictureBytes(value));
    else
        throw EConvertError(QStringLiteral("Invalid property value"));
    const auto* holder = qobject_cast<TPicture*>(part.get());
    auto* bitmap = qobject_cast<TBitmap*>(holder ? holder->Graphic() : part.get());
    if (const auto fine = FinePictureBytes(value); fine && bitmap)
        bitmap->SetFineImage(QImage::fromData(*fine));
    TPersistent* pointer = part.get();
    property.write(object, QVariant(property.metaType(), &pointer)); // the setter copies it
}

QVariant TFormReader::FindReference(const TLink& link) const {
    const QString& name = link.Value.Text;
    TComponent* component = name == RootName_ ? Root_ : Root_->FindComponent(name);
    if (link.Value.Kind != TFormValue::TKind::Name || !component)
        throw EConvertError(QStringLiteral("Component %1 not found").arg(name));
    if (!component->metaObject()->inherits(ObjectClass(link.Property.metaType())))
        throw EConvertError(
            QStringLiteral("%1 is no %2").arg(name, ObjectClass(link.Property.metaType())->className()));
    return QVariant(link.Property.metaType(), &component);
}

QVariant TFormReader::FindHandler(const TLink& link) const {
    const QString& name = link.Value.Text;
    const QMetaObject* metaObject = Root_->metaObject();
    QVariant event(link.Property.metaType());
    auto* handler = static_cast<TEventBase*>(event.data());
    bool found = false;
    for (int i = metaObject->methodCount() - 1; i >= 0; --i) {
        if (link.Value.Kind != TFormValue::TKind::Name || metaObject->method(i).name() != name.toLatin1())
            continue;
        if (handler->Bind(Root_, metaObject->method(i)))
            return event;
        found = true;
    }
    throw EConvertError(
        (found ? QStringLiteral("The parameters of %1 do not fit") : QStringLiteral("Method %1 not found"))
            .arg(name));
}

static bool IsField(const QMetaProperty& property) {
    const QMetaObject* fieldClass = ObjectClass(property.metaType());
    return fieldClass && !property.isStored() && fieldClass->inherits(&TComponent::staticMetaObject);
}

// The form's own pointers to its components, by their names.
void TFormReader::FillFields() {
    const QMetaObject* metaObject = Root_->metaObject();
    for (TComponent* component : Created_) {
        const QMetaProperty field =
            metaObject->property(metaObject->indexOfProperty(component->Name().toLatin1()));
        if (!field.isValid() || !IsField(field))
            continue;
        At(Root_->Name() + '.' + component->Name(), [&] {
            const QMetaObject* fieldClass = ObjectClass(field.metaType());
            if (!component->metaObject()->inherits(fieldClass))
                throw EConvertError(
                    QStringLiteral("%1 is no %2").arg(component->Name(), fieldClass->className()));
            field.write(Root_, QVariant(field.metaType(), &component));
        });
    }
}

// Raises when the text lacks a component that the form's code uses: handlers rely on these pointers.
void TFormReader::CheckFields() {
    const QMetaObject* metaObject = Root_->metaObject();
    for (int i = 0; i < metaObject->propertyCount(); ++i) {
        const QMetaProperty field = metaObject->property(i);
        if (IsField(field) && !field.read(Root_).value<QObject*>())
            At(Root_->Name() + '.' + field.name(),
               [&] { throw EConvertError(QStringLiteral("Component %1 not found").arg(field.name())); });
    }
}

// Sets the form's size again: ClientHeight depends on the menu bar, which the form gets only at the end.
void TFormReader::RepeatSizes() {
    for (const TLink& size : Sizes_)
        size.Property.write(size.Object, FromFormValue(size.Value, size.Property.metaType()));
}

void TFormReader::Finish() {
    // All targets are found before any property is set.
    for (TLink& link : References_)
        At(link.Place, [&] { link.Target = FindReference(link); });
    for (TLink& link : Events_)
        At(link.Place, [&] { link.Target = FindHandler(link); });

    FillFields();
    for (const TLink& link : References_)
        At(link.Place, [&] { link.Property.write(link.Object, link.Target); });
    RepeatSizes();
    for (const TLink& link : Events_)
        link.Property.write(link.Object, link.Target);
    for (TComponent* component : Created_)
        component->Loaded();
}

void ReadFormText(const QString& text, TComponent* root) {
    TFormReader reader(root);
    reader.Read(ParseFormText(text));
    reader.Finish();
}

bool InitInheritedComponent(TComponent* root) {
    std::vector<QByteArray> texts;
    for (const QMetaObject* form = root->metaObject(); form; form = form->superClass())
        if (const auto text = FindResource("forms", form->className()))
            texts.push_back(*text);
    if (texts.empty())
        return false;
    TFormReader reader(root);
    for (auto text = texts.rbegin(); text != texts.rend(); ++text)
        reader.Read(ParseFormText(QString::fromUtf8(*text)));
    reader.Finish();
    reader.CheckFields();
    return true;
}
