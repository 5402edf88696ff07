#include "Collections.h"
#include "FormSyntax.h"
#include "FormValues.h"
#include "Pictures.h"
#include "StringLists.h"
#include "Variant.h"

#include <map>

namespace {

using TKind = TFormValue::TKind;

class TDefinedPropertyWriter : public TFormFiler {
public:
    TDefinedPropertyWriter(const QString& place, std::vector<TFormProperty>& properties)
        : Place_(place), Properties_(properties) {}

    void DefineProperty(const QString& name, const std::function<void(const TFormValue&)>&,
                        const std::function<TFormValue()>& write, bool hasData) override {
        if (hasData)
            Properties_.push_back({Place_ + name, write()});
    }

private:
    const QString Place_;
    std::vector<TFormProperty>& Properties_;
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

// What a new object would take from its parent, as its Color while ParentColor is set, has no usual value.
bool FollowsParent(const TPersistent* object, const QByteArray& name) {
    return object && object->property("Parent" + name).toBool();
}

} // namespace

// Describes components by what sets them apart from new ones of their class.
class TFormWriter {
public:
    explicit TFormWriter(TComponent* root) : Root_(root) {}

    TFormObject Describe(TComponent* component);

private:
    TPersistent* Blank(const QMetaObject* componentClass);
    void AddProperties(TPersistent* object, TPersistent* blank, const QString& place,
                       std::vector<TFormProperty>& properties);
    void AddPart(TPersistent* part, TPersistent* blank, const QString& name,
                 std::vector<TFormProperty>& properties);
    TFormValue CollectionValue(const TCollection& collection, TCollection* blank);

    TComponent* Root_;
    std::map<const QMetaObject*, Owned<TComponent>> Blanks_;
};

TFormObject TFormWriter::Describe(TComponent* component) {
    TFormObject object{.Name = component->Name(), .Class = component->metaObject()->className()};

    // Making a new form of the root's own class would read its text.
    const QMetaObject* blankClass = component->metaObject();
    if (component == Root_)
        blankClass = blankClass->superClass();
    component->State_ |= csWriting;
    AddProperties(component, Blank(blankClass), {}, object.Properties);
    component->State_ &= ~TComponentState(csWriting);

    const auto describe = [&](TComponent* child) {
        if (child->Owner() == Root_ && !child->IsBeingFreed()) // it may be half gone
            object.Children.push_back(Describe(child));
    };
    component->GetChildren(describe, Root_);
    if (component == Root_)
        for (TComponent* child : Root_->Components())
            if (!child->GetParentComponent())
                describe(child);
    return object;
}

// Null when objects of the class cannot be made.
TPersistent* TFormWriter::Blank(const QMetaObject* componentClass) {
    if (componentClass->constructorCount() == 0)
        return nullptr;
    Owned<TComponent>& blank = Blanks_[componentClass];
    if (!blank)
        blank.reset(ClassOf<TComponent>::FromMetaObject(componentClass).New(nullptr));
    return blank.get();
}

void TFormWriter::AddProperties(TPersistent* object, TPersistent* blank, const QString& place,
                                std::vector<TFormProperty>& properties) {
    const QMetaObject* metaObject = object->metaObject();
    for (int i = TPersistent::staticMetaObject.propertyOffset(); i < metaObject->propertyCount(); ++i) {
        const QMetaProperty property = metaObject->property(i);
        const bool redeclared = metaObject->indexOfProperty(property.name()) != i;
        if (redeclared || !property.isStored() || !object->StoresProperty(property.name()))
            continue;
        const QString name = place + property.name();
        const QVariant value = property.read(object);
        TPersistent* usual = FollowsParent(blank, property.name()) ? nullptr : blank;
        const QVariant usualValue = usual ? usual->property(property.name()) : QVariant();
        if (IsEvent(value.metaType())) {
            const auto* event = static_cast<const TEventBase*>(value.constData());
            if (event->Object() == Root_)
                properties.push_back({name, {.Text = QString::fromLatin1(event->Method().name())}});
        } else if (!ObjectClass(value.metaType())) {
            if (property.isWritable() &&
                (!IsSame(value, usualValue) || object->IsPropertySet(property.name()).value_or(false)))
                properties.push_back({name, ToFormValue(value)});
        } else if (auto* component = qobject_cast<TComponent*>(ObjectOf(value))) {
            const bool isInForm = component == Root_ || component->Owner() == Root_;
            if (isInForm && !component->Name().isEmpty()) // else the text can't name it
                properties.push_back({name, {.Text = component->Name()}});
        } else if (TPersistent* part = ObjectOf(value)) {
            // Where the class of a part varies, another property names the class: PropertiesClassName for
            // Properties. The blank object gets a part of the same class for the comparison.
            const QByteArray className = property.name() + QByteArray("ClassName");
            const QVariant usualClass = usual ? usual->property(className) : QVariant();
            if (usualClass.isValid())
                usual->setProperty(className, object->property(className));
            AddPart(part, usual ? ObjectOf(usual->property(property.name())) : nullptr, name, properties);
            if (usualClass.isValid())
                usual->setProperty(className, usualClass);
        }
    }
    TDefinedPropertyWriter filer(place, properties);
    object->DefineProperties(filer);
}

void TFormWriter::AddPart(TPersistent* part, TPersistent* blank, const QString& name,
                          std::vector<TFormProperty>& properties) {
    if (const auto* strings = qobject_cast<TStrings*>(part)) {
        const QStringList lines = strings->ToStringList();
        const auto* blankStrings = qobject_cast<TStrings*>(blank);
        if (lines != (blankStrings ? blankStrings->ToStringList() : QStringList()))
            properties.push_back({name, {.Kind = TKind::Strings, .Items = lines}});
    } else if (const auto* picture = qobject_cast<TPicture*>(part)) {
        if (!picture->Empty())
            properties.push_back({name, PictureValue(picture->Graphic()->SaveToBytes())});
    } else if (const auto* graphic = qobject_cast<TGraphic*>(part)) {
        if (!graphic->Empty())
            properties.push_back({name, PictureValue(graphic->SaveToBytes())});
    } else {
        const auto* collection = qobject_cast<TCollection*>(part);
        if (collection && collection->Count() > 0)
            properties.push_back({name, CollectionValue(*collection, qobject_cast<TCollection*>(blank))});
        const bool sameClass = blank && blank->metaObject() == part->metaObject();
        AddProperties(part, sameClass ? blank : nullptr, name + '.', properties);
    }
}

TFormValue TFormWriter::CollectionValue(const TCollection& collection, TCollection* blank) {
    const Owned<TCollectionItem> blankItem(blank ? blank->Add() : nullptr);
    TFormValue value{.Kind = TKind::Collection};
    for (int i = 0; i < collection.Count(); ++i)
        AddProperties(collection.Items(i), blankItem.get(), {}, value.Collection.emplace_back());
    return value;
}

QString WriteFormText(TComponent* root) {
    return PrintFormText(TFormWriter(root).Describe(root));
}
