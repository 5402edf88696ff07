#include "cxFormOfText.h"

#include "cxEdit.h"

#include "Application.h"
#include "FormText.h"

void TcxFormOfText::Create(const QString& text) {
    CreateNew(&Application());
    ReadFormText(text, this);
    SetText(ResolveResourceString(Text()));
    for (TComponent* component : Components())
        if (auto* control = qobject_cast<TControl*>(component)) {
            control->SetText(ResolveResourceString(control->Text()));
            control->Hint = ResolveResourceString(control->Hint);
        }
}

void TcxFormOfText::FollowLookAndFeel(TcxLookAndFeel* lookAndFeel) {
    std::vector<TWinControl*> controls;
    GetTabOrderList(controls);
    for (TWinControl* control : controls) {
        auto* edit = qobject_cast<TcxCustomEdit*>(control);
        TcxLookAndFeel* own =
            edit ? edit->Style()->LookAndFeel() : control->property("LookAndFeel").value<TcxLookAndFeel*>();
        if (own)
            own->AttachMaster(lookAndFeel);
    }
}
