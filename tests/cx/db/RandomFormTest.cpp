#include "FormStage.h"
#include "Input.h"
#include "RandomWalk.h"
#include "ScriptDesktop.h"
#include "WindowTree.h"
#include "cxCore.h"
#include "cxDBEditors.h"
#include "cxDropDownEdit.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxFilterControlDialog.h"
#include "cxFilterDialog.h"
#include "cxGrids.h"
#include "cxPageControls.h"

#include <QMetaProperty>
#include <QScopeGuard>
#include <gtest/gtest.h>

namespace {

void InvalidateWithChildren(HWND window) {
    Invalidate(window);
    for (const HWND child : ChildWindows(window))
        InvalidateWithChildren(child);
}

class TFormWalk : public TRandomWalk {
public:
    explicit TFormWalk(int number) : TRandomWalk(number), Stage_(Any_, [this] { React(); }) {}

private:
    TFormStage Stage_;

    const TDeeds& Uses() const override { return Uses_; }
    const TDeeds& Deeds() const override { return Deeds_; }
    HWND OwnWindow() const override { return Stage_.Form ? Stage_.Form->Handle() : NoWindow; }

    // Somebody has the keys, and all looks as if it were painted anew.
    void Check(bool handlerActed) override {
        { const TReleaseScope message; } // with which goes what was released
        desktop.Process();
        if (!Stage_.Form || !Stage_.Form->Visible() || !Stage_.Form->Active())
            return;
        EXPECT_TRUE(IsWindowVisible(GetFocus()) && IsWindowEnabled(GetFocus()));
        const HWND window = Stage_.Form->Handle();
        const QImage before = desktop.Picture(window);
        InvalidateWithChildren(window);
        desktop.Process();
        EXPECT_TRUE(handlerActed || before == desktop.Picture(window));
    }

    // What the user does

    TPoint Anywhere() { return {100 + Any_(500), 100 + Any_(400)}; } // on the screen
    TPoint InAnEdit() {
        const TcxCustomEdit* edit = Stage_.AnyEdit();
        return edit && edit->Showing()
                   ? edit->ClientToScreen(TPoint{Any_(edit->Width()), Any_(edit->Height())})
                   : Anywhere();
    }
    TPoint OnATab() {
        const TcxTabSheet* page = Stage_.AnyPage();
        if (!page || !page->TabVisible())
            return Anywhere();
        const TRect tab = Stage_.Pages->Tabs()->GetTab(page->PageIndex())->GetVisibleRect();
        return Stage_.Pages->ClientToScreen(tab.TopLeft() + TPoint{4, 4});
    }
    void Type() {
        static constexpr const char* texts[] = {"1", "12", "-", "ab", "1.", "5/", " ", "R", "1e", ":", "%"};
        desktop.Type(texts[Any_(int(std::size(texts)))]);
    }
    void PressKeys() {
        static constexpr int keys[] = {VK_UP,     VK_DOWN,   VK_LEFT,  VK_RIGHT,  VK_HOME,
                                       VK_END,    VK_NEXT,   VK_PRIOR, VK_TAB,    VK_TAB,
                                       VK_RETURN, VK_RETURN, VK_BACK,  VK_ESCAPE, VK_F4,
                                       VK_DELETE, VK_INSERT, VK_SPACE, VK_APPS,   VK_F2};
        static constexpr TShiftState shifts[] = {{}, {}, {}, {}, ssShift, ssCtrl, ssAlt};
        for (int count = 1 + Any_(3); count > 0; --count)
            desktop.Key(keys[Any_(int(std::size(keys)))], shifts[Any_(int(std::size(shifts)))]);
    }
    void Edit() {
        if (TcxCustomEdit* edit = Stage_.AnyEdit(); edit && edit->CanFocus())
            edit->SetFocus();
        Type();
    }
    void DropDown() {
        Edit();
        desktop.Key(VK_DOWN, ssAlt);
        Any_(2) ? PressKeys() : desktop.Click(NoWindow, Anywhere());
        PressKeys();
    }
    void Hold() {
        const TPoint point = InAnEdit();
        desktop.Press(NoWindow, point);
        desktop.Wait(Any_(1000));
        KeepAnswersReady();
        desktop.Release(NoWindow, point);
    }
    void Paste() {
        QImage image(2, 2, QImage::Format_RGB32);
        image.fill(Qt::red);
        desktop.ClipboardContent = {.Text = Any_(2) ? "1" : "a\nb", .Image = image, .Picture = {}};
        desktop.Key("XCVZA"[Any_(5)], ssCtrl);
        desktop.Key('V', ssCtrl);
    }
    void Filter() {
        if (!Stage_.Link || Stage_.Link->Items.empty())
            return;
        TFilterLink& link = *Stage_.Link;
        const int item = Any_(link.GetItemCount());
        const auto react = [this](QObject*) { React(); };
        if (Any_(2))
            ShowFilterBuilderDialog({.Link = &link, .OnApplyFilter = react, .OnShow = react});
        else
            ShowCustomFilterDialog(*link.GetCriteria(),
                                   {link.GetItemLink(item), link.GetItemProperties(item),
                                    link.GetItemValueTypeClass(item), link.GetItemCaption(item)},
                                   nullptr);
    }
    void ComeBack() {
        desktop.Activate(NoWindow);
        desktop.Activate(OwnWindow());
    }

    const TDeeds Uses_ = {
        {"edits", [this] { Edit(); }},
        {"types", [this] { Type(); }},
        {"drops something down", [this] { DropDown(); }},
        {"drops another down", [this] { DropDown(); }},
        {"clicks an edit", [this] { desktop.Click(NoWindow, InAnEdit(), mbLeft, AnyShift()); }},
        {"clicks", [this] { desktop.Click(NoWindow, Anywhere(), TMouseButton(Any_(3)), AnyShift()); }},
        {"clicks a tab", [this] { desktop.Click(NoWindow, OnATab()); }},
        {"drags a tab", [this] { desktop.Drag(NoWindow, OnATab(), Anywhere()); }},
        {"double-clicks", [this] { desktop.DoubleClick(NoWindow, InAnEdit()); }},
        {"drags", [this] { desktop.Drag(NoWindow, InAnEdit(), Anywhere()); }},
        {"holds the button", [this] { Hold(); }},
        {"turns the wheel", [this] { desktop.Wheel(NoWindow, InAnEdit(), Any_(2) ? 120 : -120); }},
        {"presses keys", [this] { PressKeys(); }},
        {"presses other keys", [this] { PressKeys(); }},
        {"pastes", [this] { Paste(); }},
        {"filters", [this] { Filter(); }},
        {"comes back from another program", [this] { ComeBack(); }},
        {"waits", [this] { desktop.Wait(Any_(700)); }},
    };

    // What the program does, of its own accord or in an event

    template <class T, class F>
    TDo To(T* (TFormStage::*any)() const, F act) {
        return [this, any, act] {
            if (T* object = (Stage_.*any)())
                act(*object);
        };
    }
    template <class F>
    TDo ToEdit(F act) {
        return To(&TFormStage::AnyEdit, act);
    }
    template <class F>
    TDo ToBox(F act) { // none is the form
        return To(&TFormStage::AnyBox, [this, act](TWinControl& box) {
            if (&box != Stage_.Form)
                act(box);
        });
    }
    template <class F>
    TDo ToPage(F act) {
        return To(&TFormStage::AnyPage, act);
    }
    template <class T, class F>
    TDo ToThe(const QPointer<T>& object, F act) {
        return [&object, act] {
            if (object)
                act(*object);
        };
    }

    void ChangeSetting(TPersistent& object) {
        const QMetaObject* metaObject = object.metaObject();
        const QMetaProperty property = metaObject->property(Any_(metaObject->propertyCount()));
        const QVariant old = property.read(&object);
        if (property.isEnumType() && !property.isFlagType())
            property.write(&object, property.enumerator().value(Any_(property.enumerator().keyCount())));
        else if (property.metaType() == QMetaType::fromType<bool>())
            property.write(&object, !old.toBool());
        else if (property.metaType() == QMetaType::fromType<int>())
            property.write(&object, Any_(2) ? old.toInt() + 1 : Any_(30));
    }
    void ChangeItems(TcxCustomEditProperties& properties) {
        QObject* items = properties.property("Items").value<QObject*>();
        if (auto* texts = qobject_cast<TStrings*>(items))
            Any_(2) ? texts->Clear() : void(texts->Add("new"));
        else if (auto* list = qobject_cast<TCollection*>(items))
            Any_(2) ? list->Clear() : void(list->Add());
    }
    TVariant AnyValue() {
        const TVariant values[] = {TVariant::Null(), Any_(20), Any_(20) / 4.0, "ab", "", "1"};
        return values[Any_(int(std::size(values)))];
    }
    void FreeFocused(TForm& form) {
        TWinControl* focused = form.ActiveControl();
        while (focused && focused->Owner() != &form) // a part of another
            focused = focused->Parent();
        Free(focused);
    }
    void OpenDialog() {
        KeepAnswersReady();
        const auto dialog = NewOwned<TForm>(nullptr);
        dialog->ShowModal();
    }
    void TakeItems(TFilterLink& link) {
        link.Items.clear();
        if (Stage_.Builder)
            Stage_.Builder->LayoutChanged();
    }

    const TDeeds Deeds_ = {
        {"frees an edit", ToEdit([](TcxCustomEdit& edit) { Free(&edit); })},
        {"releases an edit", ToEdit([](TcxCustomEdit& edit) { ReleaseLater(&edit); })},
        {"hides or shows an edit", ToEdit([](TcxCustomEdit& edit) { edit.SetVisible(!edit.Visible()); })},
        {"disables or enables an edit",
         ToEdit([](TcxCustomEdit& edit) { edit.SetEnabled(!edit.Enabled()); })},
        {"moves an edit", ToEdit([this](TcxCustomEdit& edit) { edit.SetParent(Stage_.AnyBox()); })},
        {"sets a value", ToEdit([this](TcxCustomEdit& edit) { edit.SetEditValue(AnyValue()); })},
        {"posts a value", ToEdit([](TcxCustomEdit& edit) { edit.PostValidValue(); })},
        {"changes properties",
         ToEdit([this](TcxCustomEdit& edit) { ChangeSetting(*edit.CurrentProperties()); })},
        {"changes other properties",
         ToEdit([this](TcxCustomEdit& edit) { ChangeSetting(*edit.CurrentProperties()); })},
        {"changes an edit", ToEdit([this](TcxCustomEdit& edit) { ChangeSetting(edit); })},
        {"changes a style", ToEdit([this](TcxCustomEdit& edit) { ChangeSetting(*edit.Style()); })},
        {"changes items", ToEdit([this](TcxCustomEdit& edit) { ChangeItems(*edit.CurrentProperties()); })},
        {"removes buttons",
         ToEdit([](TcxCustomEdit& edit) { edit.CurrentProperties()->Buttons()->Clear(); })},
        {"copies properties", ToEdit([this](TcxCustomEdit& edit) {
             if (const TcxCustomEdit* other = Stage_.AnyEdit())
                 edit.OwnProperties()->Assign(other->OwnProperties());
         })},
        {"shares properties", ToEdit([this](TcxCustomEdit& edit) { Stage_.ShareSettings(edit); })},
        {"frees shared properties", ToEdit([](TcxCustomEdit& edit) { Free(edit.RepositoryItem()); })},
        {"drops a window down or closes it", ToEdit([](TcxCustomEdit& edit) {
             if (auto* dropDown = qobject_cast<TcxCustomDropDownEdit*>(&edit))
                 dropDown->SetPopupShown(!dropDown->PopupShown());
         })},
        {"adds an edit",
         [this] {
             if (TWinControl* box = Stage_.AnyBox())
                 Stage_.AddEdit(box);
         }},

        {"frees a box", ToBox([](TWinControl& box) { Free(&box); })},
        {"hides or shows a box", ToBox([](TWinControl& box) { box.SetVisible(!box.Visible()); })},
        {"disables or enables a box", ToBox([](TWinControl& box) { box.SetEnabled(!box.Enabled()); })},
        {"changes a box", ToBox([this](TWinControl& box) { ChangeSetting(box); })},

        {"frees the pages", ToThe(Stage_.Pages, [](TcxPageControl& pages) { Free(&pages); })},
        {"changes the pages", ToThe(Stage_.Pages, [this](TcxPageControl& pages) { ChangeSetting(pages); })},
        {"turns to a page", ToPage([this](TcxTabSheet& page) { Stage_.Pages->SetActivePage(&page); })},
        {"turns to no page",
         ToThe(Stage_.Pages, [](TcxPageControl& pages) { pages.SetActivePage(nullptr); })},
        {"hides or shows a tab", ToPage([](TcxTabSheet& page) { page.SetTabVisible(!page.TabVisible()); })},
        {"moves a page", ToPage([](TcxTabSheet& page) { page.SetPageIndex(0); })},
        {"takes a page out", ToPage([](TcxTabSheet& page) { page.SetPageControl(nullptr); })},
        {"docks an edit", ToThe(Stage_.Pages,
                                [this](TcxPageControl& pages) {
                                    if (TcxCustomEdit* edit = Stage_.AnyEdit())
                                        pages.DockClient(edit);
                                })},

        {"frees the filter's link", ToThe(Stage_.Link, [](TFilterLink& link) { Free(&link); })},
        {"takes all items from the link", ToThe(Stage_.Link, [this](TFilterLink& link) { TakeItems(link); })},
        {"frees the builder", ToThe(Stage_.Builder, [](TcxFilterControl& builder) { Free(&builder); })},
        {"applies the filter",
         ToThe(Stage_.Builder, [](TcxFilterControl& builder) { builder.ApplyFilter(); })},
        {"clears the filter", ToThe(Stage_.Builder, [](TcxFilterControl& builder) { builder.Clear(); })},
        {"adds a group", ToThe(Stage_.Builder, [](TcxFilterControl& builder) { builder.AddGroup(); })},
        {"removes a row or value",
         ToThe(Stage_.Builder, [](TcxFilterControl& builder) { builder.RemoveValueOrRow(); })},

        {"frees the focused control", ToThe(Stage_.Form, [this](TForm& form) { FreeFocused(form); })},
        {"moves the focus", ToThe(Stage_.Other, [](TEdit& other) { other.SetFocus(); })},
        {"releases the form", ToThe(Stage_.Form, [](TForm& form) { ReleaseLater(&form); })},
        {"closes or shows the form",
         ToThe(Stage_.Form, [](TForm& form) { form.Visible() ? form.Close() : form.Show(); })},
        {"opens a dialog", [this] { OpenDialog(); }},
        {"shows a message", [] { Application().MessageBox("Well?", ""); }},
        {"raises", [] { throw EInvalidOperation("No"); }},
        {"lets the program go on", [] { Application().ProcessMessages(); }},

        {"opens or closes the dataset",
         ToThe(Stage_.Towns, [](TDbTable& towns) { towns.SetActive(!towns.Active()); })},
        {"frees the dataset", ToThe(Stage_.Towns, [](TDbTable& towns) { Free(&towns); })},
        {"frees the data source", ToThe(Stage_.Source, [](TDataSource& source) { Free(&source); })},
    };
};

TEST(RandomWalk, FormsStandAnything) {
    const TcxCore core;
    InitEditors();
    InitExtendedEditors();
    InitPageControls();
    InitGrids();
    InitDBEditors();
    const auto done = qScopeGuard([] {
        DoneDBEditors();
        DoneGrids();
        DonePageControls();
        DoneExtendedEditors();
        DoneEditors();
    });
    TRandomWalk::RunMany(300, {}, [](int number) { return std::make_unique<TFormWalk>(number); });
}

} // namespace
