#pragma once

#include "../core/ControlFixture.h"
#include "Pictures.h"
#include "cxEdit.h"
#include "cxEditors.h"

// The tests of all kinds of editors run in the program of each library that has some. This makes its kinds
// known, after those of the libraries before it, and ends them.
void InitOwnKinds();
void DoneOwnKinds();

// Some kinds choose from items that are objects.
inline void AddChoices(TcxCustomEditProperties& properties) {
    properties.setProperty("NamingConvention", "cxncNone"); // colours go by their descriptions
    if (auto* items = qobject_cast<TCollection*>(properties.property("Items").value<QObject*>()))
        for (const char* caption : {"0", "1", "2"}) {
            TCollectionItem* item = items->Add();
            item->setProperty("Caption", caption);
            item->setProperty("Color", item->Index());
            if (item->setProperty("Description", caption))
                item->setProperty("Value", QVariant::fromValue(TVariant(caption)));
        }
}

class EditorKindsTest : public ControlTest {
protected:
    EditorKindsTest() {
        RegisterStandardPictures();
        InitEditors();
        const int others = RegisteredEditProperties().Count();
        InitOwnKinds();
        FirstKind = RegisteredEditProperties().Count() > others ? others : 0;
    }
    ~EditorKindsTest() override {
        DoneOwnKinds();
        DoneEditors();
    }

    std::vector<ClassOf<TcxCustomEditProperties>> Kinds() const {
        std::vector<ClassOf<TcxCustomEditProperties>> kinds;
        for (int i = FirstKind; i < RegisteredEditProperties().Count(); ++i)
            kinds.push_back(RegisteredEditProperties().ClassAt(i));
        return kinds;
    }
    TcxCustomEdit* AddEdit(ClassOf<TcxCustomEditProperties> kind, TPoint place = {10, 10}) {
        const Owned<TcxCustomEditProperties> properties(kind.New(nullptr));
        TcxCustomEdit* edit = properties->EditControlClass().New(Form.get());
        edit->SetBounds(place.X, place.Y, 120, 25);
        edit->SetParent(Form.get());
        edit->OwnProperties()->setProperty("DateOnError", "deNull"); // else half a date keeps the focus
        AddChoices(*edit->OwnProperties());
        return edit;
    }

    // Pictures have an event of their own for it.
    static bool FiresOnValidate(const TcxCustomEditProperties& properties) {
        return properties.CanValidate() && !properties.inherits("TcxCustomImageProperties");
    }

    int FirstKind = 0;
};
