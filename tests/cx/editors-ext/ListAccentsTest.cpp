#include "../core/ControlFixture.h"
#include "cxColorComboBox.h"
#include "cxComboBox.h"
#include "cxImageComboBox.h"
#include "cxListBox.h"

namespace {

class ListAccentsTest : public ControlTest {
protected:
    using TMakeList = std::function<TcxCustomInnerListBox*(const QString& text)>; // of " " and that text

    template <class T>
    T* Show() {
        UseTestFont(false);
        MakeForm();
        Form->Font()->SetName("DejaVu Sans");
        Form->Font()->SetHeight(-40);
        Form->Show();
        return Add<T>({10, 10, 210, 110});
    }
    static TcxCustomInnerListBox* DropDown(TcxCustomComboBox& edit) {
        edit.ShowPopup();
        desktop.Process();
        return static_cast<TcxCustomInnerListBox*>(edit.LookupDataOf().ListBox());
    }

    // How the first row looks.
    static QVector<QRgb> FirstRow(const TMakeList& make, const QString& text, int selected) {
        TcxCustomInnerListBox& list = *make(text);
        list.SetItemIndex(selected);
        desktop.Process();
        QVector<QRgb> pixels;
        for (int y = 0; y < list.ItemRect(0).Bottom; ++y)
            for (int x = 0; x < 100; ++x)
                pixels << desktop.Pixel(list.Handle(), {x, y}).rgb();
        return pixels;
    }
};

} // namespace

TEST_F(ListAccentsTest, AreSeenInTheRowAbove) {
    const std::pair<const char*, TMakeList> kinds[] = {
        {"list",
         [&](const QString& text) {
             auto* list = Show<TcxListBox>();
             list->Items()->SetText(" \n" + text);
             return list->InnerListBox();
         }},
        {"list with columns",
         [&](const QString& text) {
             auto* list = Show<TcxListBox>();
             list->SetTabWidth(4);
             list->Items()->SetText(" \n1\t" + text);
             return list->InnerListBox();
         }},
        {"combo box",
         [&](const QString& text) {
             auto* edit = Show<TcxComboBox>();
             edit->Properties()->Items()->SetText(" \n" + text);
             return DropDown(*edit);
         }},
        {"images",
         [&](const QString& text) {
             auto* edit = Show<TcxImageComboBox>();
             for (const QString& description : {QStringLiteral(" "), text})
                 static_cast<TcxImageComboBoxItem*>(edit->Properties()->Items()->Add())
                     ->SetDescription(description);
             return DropDown(*edit);
         }},
        {"colors",
         [&](const QString& text) {
             auto* edit = Show<TcxColorComboBox>();
             edit->Properties()->SetNamingConvention(cxncNone);
             edit->Properties()->Items()->AddColor(clRed, " ");
             edit->Properties()->Items()->AddColor(clBlue, text);
             return DropDown(*edit);
         }},
    };
    for (const auto& [name, make] : kinds)
        for (const int selected : {0, 1})
            EXPECT_TRUE(FirstRow(make, "Ẫ\u0302", selected) != FirstRow(make, "A", selected))
                << name << selected;
}
