#include "FormReader.h"

#include "Pictures.h"
#include "StringLists.h"
#include "Variant.h"

namespace {

using TKind = TFormValue::TKind;

class TDefinedPropertyWriter : public TFormFiler {
public:
    void DefineProperty(const QString& name, const std::function<void(const TFormValue&)>&,
                        const std::function<TFormValue()>& write, bool hasData) override {
        if (hasData)
            Properties.push_back({name, write()});
    }

    std::vector<TFormProperty> Properties;
};

TPersistent* ObjectOf(const QVariant& value) {
    return qobject_cast<TPersistent*>(value.value<QObject*>());
}

// 1 and True compare as equal, but aren't the same value; some kinds of variants can't be compared at all.
bool IsSame(const QVariant& a, const QVariant& b) {
    constexpr QMetaType variant = QMetaType::fromType<TVariant>();
    const bool otherKind = a.metaType() == variant && b.metaType() == variant &&
                           a.value<TVariant>().Kind() != b.value<TVariant>().Kind();
    return !otherKind && a == b;
}

bool CanBeMade(const QMetaObject* objectClass) {
    return objectClass->constructorCount() > 0;
}

// A program's form isn't made anew, which would read its text and run its code: its base class will do.
Owned<TComponent> NewTwin(const TComponent* root) {
    for (const QMetaObject* twinClass : {root->metaObject()->superClass(), root->metaObject()})
        if (CanBeMade(twinClass))
            return Owned<TComponent>(ClassOf<TComponent>::FromMetaObject(twinClass).New(nullptr));
    return NewOwned<TComponent>(nullptr);
}

} // namespace

// Describes a form by what its reader must be told. To know that, it has a reader make a twin of the form
// from each thing that it writes, and leaves out what the twin has by itself.
class TFormWriter {
public:
    explicit TFormWriter(TComponent* root) : Root_(root), Twin_(NewTwin(root)), Reader_(Twin_.get()) {}

    TFormObject Describe() { return Describe(Root_, Twin_.get()); }

private:
    // Twins are null where they can't be made: then all is written.
    TFormObject Describe(TComponent* component, TComponent* twin);
    TComponent* AddTwin(const TComponent* component, TComponent* parent);
    void AddProperties(TPersistent* object, TPersistent* twin, const QString& place,
                       std::vector<TFormProperty>& properties);
    void AddProperty(const TFormProperty& property, TPersistent* twin, const QString& place,
                     std::vector<TFormProperty>& properties);
    void AddPart(const QString& name, TPersistent* part, TPersistent* twin, const QString& place,
                 std::vector<TFormProperty>& properties);
    TFormValue CollectionValue(const TCollection& collection, TCollection* twin);

    TComponent* Root_;
    Owned<TComponent> Twin_;
    TFormReader Reader_;
};

TFormObject TFormWriter::Describe(TComponent* component, TComponent* twin) {
    TFormObject object{.Name = component->Name(), .Class = component->metaObject()->className()};
    component->State_ |= csWriting;
    if (twin)
        twin->State_ |= csReading;
    AddProperties(component, twin, {}, object.Properties);
    component->State_ &= ~TComponentState(csWriting);
    if (twin)
        twin->State_ &= ~TComponentState(csReading);

    const auto describe = [&](TComponent* child) {
        if (child->Owner() == Root_ && !child->IsBeingFreed()) // it may be half gone
            object.Children.push_back(Describe(child, AddTwin(child, twin)));
    };
    component->GetChildren(describe, Root_);
    if (component == Root_)
        for (TComponent* child : Root_->Components())
            if (!child->GetParentComponent())
                describe(child);
    return object;
}

TComponent* TFormWriter::AddTwin(const TComponent* component, TComponent* parent) {
    const QMetaObject* twinClass = component->metaObject();
    if (!parent || !CanBeMade(twinClass))
        return nullptr;
    try {
        return Reader_.AddChild(parent, ClassOf<TComponent>::FromMetaObject(twinClass), component->Name());
    } catch (const Exception&) { // it may only stand on the program's own form
        return nullptr;
    }
}

void TFormWriter::AddProperty(const TFormProperty& property, TPersistent* twin, const QString& place,
                              std::vector<TFormProperty>& properties) {
    properties.push_back({place + property.Name, property.Value});
    if (twin)
        try {
            Reader_.ReadProperties(twin, place, {property});
        } catch (const Exception&) { // which is for whoever reads the text
        }
}

void TFormWriter::AddProperties(TPersistent* object, TPersistent* twin, const QString& place,
                                std::vector<TFormProperty>& properties) {
    const QMetaObject* metaObject = object->metaObject();
    for (int i = TPersistent::staticMetaObject.propertyOffset(); i < metaObject->propertyCount(); ++i) {
        const QMetaProperty property = metaObject->property(i);
        const bool redeclared = metaObject->indexOfProperty(property.name()) != i;
        if (redeclared || !property.isStored() || !object->StoresProperty(property.name()))
            continue;
        const QString name = property.name();
        const QVariant value = property.read(object);
        const QVariant twinValue = twin ? twin->property(property.name()) : QVariant();
        if (IsEvent(value.metaType())) {
            const auto* event = static_cast<const TEventBase*>(value.constData());
            if (event->Object() == Root_)
                properties.push_back({place + name, {.Text = QString::fromLatin1(event->Method().name())}});
        } else if (!ObjectClass(value.metaType())) {
            if (property.isWritable() &&
                (!IsSame(value, twinValue) || object->IsPropertySet(property.name()).value_or(false)))
                AddProperty({name, ToFormValue(value)}, twin, place, properties);
        } else if (auto* component = qobject_cast<TComponent*>(ObjectOf(value))) {
            const bool isInForm = component == Root_ || component->Owner() == Root_;
            if (isInForm && !component->Name().isEmpty()) // else the text can't name it
                properties.push_back({place + name, {.Text = component->Name()}});
        } else if (TPersistent* part = ObjectOf(value)) {
            AddPart(name, part, twin, place, properties);
        }
    }
    TDefinedPropertyWriter defined;
    object->DefineProperties(defined);
    for (const TFormProperty& property : defined.Properties)
        AddProperty(property, twin, place, properties);
}

void TFormWriter::AddPart(const QString& name, TPersistent* part, TPersistent* twin, const QString& place,
                          std::vector<TFormProperty>& properties) {
    TPersistent* twinPart = twin ? ObjectOf(twin->property(name.toLatin1())) : nullptr;
    if (const auto* strings = qobject_cast<TStrings*>(part)) {
        const QStringList lines = strings->ToStringList();
        const auto* twinStrings = qobject_cast<TStrings*>(twinPart);
        if (lines != (twinStrings ? twinStrings->ToStringList() : QStringList()))
            AddProperty({name, {.Kind = TKind::Strings, .Items = lines}}, twin, place, properties);
    } else if (const auto* picture = qobject_cast<TPicture*>(part)) {
        if (!picture->Empty())
            AddProperty({name, PictureValue(picture->Graphic()->SaveToBytes())}, twin, place, properties);
    } else if (const auto* graphic = qobject_cast<TGraphic*>(part)) {
        if (!graphic->Empty())
            AddProperty({name, PictureValue(graphic->SaveToBytes())}, twin, place, properties);
    } else {
        const auto* collection = qobject_cast<TCollection*>(part);
        auto* twinCollection = qobject_cast<TCollection*>(twinPart);
        if (collection && (collection->Count() > 0 || (twinCollection && twinCollection->Count() > 0)))
            properties.push_back({place + name, CollectionValue(*collection, twinCollection)});
        AddProperties(part, twinPart, place + name + '.', properties);
    }
}

TFormValue TFormWriter::CollectionValue(const TCollection& collection, TCollection* twin) {
    if (twin) {
        twin->BeginUpdate();
        twin->Clear();
    }
    TFormValue value{.Kind = TKind::Collection};
    for (int i = 0; i < collection.Count(); ++i)
        AddProperties(collection.Items(i), twin ? twin->Add() : nullptr, {}, value.Collection.emplace_back());
    if (twin)
        twin->EndUpdate();
    return value;
}

QString WriteFormText(TComponent* root) {
    return PrintFormText(TFormWriter(root).Describe());
}
