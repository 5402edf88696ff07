#include "CardSheet.h"

#include "cxGridCardView.h"
#include "cxImageProperties.h"

#include <QBuffer>
#include <QPainter>

namespace {

// A head over shoulders, in colours of its own
QByteArray Portrait(int number) {
    constexpr QColor skins[] = {{241, 200, 165}, {198, 134, 94}, {120, 78, 54}};
    QImage image(48, 48, QImage::Format_RGB32);
    image.fill(QColor::fromHsv(number * 67 % 360, 60, 235));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor::fromHsv(number * 131 % 360, 160, 150));
    painter.drawEllipse(4, 32, 40, 40);
    painter.setBrush(QColor::fromHsv(20 + number * 13 % 30, 200, 40 + number * 53 % 120));
    painter.drawEllipse(11, 4, 26, 28);
    painter.setBrush(skins[number % 3]);
    painter.drawEllipse(14, 9, 20, 25);
    painter.end();
    QByteArray bytes;
    QBuffer buffer(&bytes);
    image.save(&buffer, "PNG");
    return bytes;
}

} // namespace

void TCardSheet::Create(TComponent* owner) {
    TGuestSheet::Create(owner);
    AddCards(0, 40);
    AddCards(1, 40)->SetLayoutDirection(ldVertical);
    AddCards(2, 40)->OptionsView()->SetCardWidth(150);
    TcxGridCardView* names = AddCards(3, 400);
    for (const int row : {1, 3})
        names->Items()[row]->SetVisible(false);
    names->OptionsView()->SetCardWidth(110);
    names->OptionsView()->SetNavigator(true);
}

TcxGridCardView* TCardSheet::AddCards(int quarter, int count) {
    auto* cards = New<TcxGridCardView>(this);
    TcxGridLevel* level = AddGrid(quarter);
    cards->SetParentComponent(level->Grid());
    level->SetGridView(cards);
    for (const auto& [caption, type] : {std::pair("Name", ValueType<TcxStringValueType>()),
                                        {"Portrait", ValueType<TcxVariantValueType>()},
                                        {"Town", ValueType<TcxStringValueType>()},
                                        {"Notes", ValueType<TcxStringValueType>()}}) {
        TcxGridCardViewRow* row = cards->CreateRow();
        row->SetCaption(caption);
        row->DataBinding()->ApplyValueTypeClass(type);
    }
    auto& name = static_cast<TcxGridCardViewRow&>(*cards->Items()[0]);
    name.SetKind(rkCaption);
    name.Options()->SetShowCaption(false);
    cards->Items()[1]->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxImageProperties>());
    cards->OptionsView()->SetCellAutoHeight(true);
    TcxCustomDataController& data = *cards->DataController();
    data.SetOptions(data.Options() | dcoAnsiSort);
    TcxDataUpdate update(data);
    data.ChangeStoredRecordCount(count);
    for (int i = 0; i < count; ++i) {
        const TGuest& guest = Guests()[i % Guests().size()];
        const TVariant values[] = {guest.Name, Portrait(i), guest.Town, guest.Notes};
        for (int row = 0; row < int(std::size(values)); ++row)
            data.ChangeValueAt(i, row, values[row]);
    }
    update.Close();
    return cards;
}
