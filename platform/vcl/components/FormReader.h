#pragma once

#include "Collections.h"
#include "FormSyntax.h"
#include "FormValues.h"

// Makes the components of a form and sets their properties. Properties that name other components or handlers
// are set once all components have been read, so no event fires before.
class TFormReader {
public:
    explicit TFormReader(TComponent* root) : Root_(root) { Begin(root); }

    void Read(const TFormObject& form); // the ancestors' texts first
    void Finish();
    void CheckFields();

    // The steps of Read.
    TComponent* AddChild(TComponent* parent, ClassOf<TComponent> childClass, const QString& name);
    void ReadProperties(TPersistent* object, const QString& place,
                        const std::vector<TFormProperty>& properties);

private:
    // A property that gets its value at the end.
    struct TLink {
        TPersistent* Object;
        QMetaProperty Property;
        QString Place;
        TFormValue Value;
        QVariant Target;
    };

    void Begin(TComponent* component);
    void ReadObject(TComponent* component, const TFormObject& object);
    void ReadChild(TComponent* parent, const TFormObject& object);
    void ReadProperty(TPersistent* object, const QMetaProperty& property, const QString& place,
                      const TFormValue& value);
    void ReadWithin(TPersistent* object, const QMetaProperty& property, const QString& place,
                    const std::vector<TFormProperty>& properties);
    void ReadCollection(TCollection* collection, const QString& place, const TFormValue& value);
    void ReadPart(TPersistent* object, const QMetaProperty& property, const TFormValue& value);

    QVariant FindReference(const TLink& link) const;
    QVariant FindHandler(const TLink& link) const;
    void FillFields();
    void RepeatSizes();

    // Runs a step and tells where it failed.
    static void At(const QString& place, const std::function<void()>& step);

    TComponent* Root_;
    QString RootName_; // as the text has it
    std::vector<TComponent*> Created_;
    std::vector<TLink> References_;
    std::vector<TLink> Events_;
    std::vector<TLink> Sizes_; // of the form
};
