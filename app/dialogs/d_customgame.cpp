#include "d_customgame.h"

#include "Application.h"
#include "cxComboBoxProperties.h"
#include "cxGridSite.h"
#include "cxRadioGroup.h"

#include <span>

TdlgCustomGame* dlgCustomGame = nullptr;

namespace {

using TWords = std::span<const char* const>;

constexpr const char* Types[] = {"Human", "Computer", "Out"};
constexpr const char* SkillLevels[] = {"Novice", "Intermediate", "Advanced", "Expert", "Genius", "Alien"};
constexpr const char* CallStyles[] = {"Tilt", "Very Loose", "Loose", "Average", "Tight", "Very Tight"};
constexpr const char* BetStyles[] = {"Very Passive", "Passive",         "Average",
                                     "Aggressive",   "Very Aggressive", "Tilt"};

// The column of a field. It is found by its name, as the user can change the order of the columns.
struct TFieldColumn {
    const char* Name;
    bool IsNumber = false;
    TWords Words = {}; // that it offers
};

constexpr TFieldColumn PlayerColumns[] = {
    {"geditPlayerName"},
    {"geditPlayerType", false, Types},
    {"geditPlayerModel", false, SkillLevels},
    {"geditTableSeat", true},
    {"geditTableChips", true},
    {"geditPFCallStyle", false, CallStyles},
    {"geditPFBetStyle", false, BetStyles},
    {"geditPFSkills", false, SkillLevels},
    {"geditCallStyle", false, CallStyles},
    {"geditBetStyle", false, BetStyles},
    {"geditSkills", false, SkillLevels},
    {"geditPlayerDesc"},
};
static_assert(std::size(PlayerColumns) == PlayerFieldCount);

constexpr TFieldColumn BlindColumns[] = {
    {"geditBlindsRoundNo", true},  {"geditBlindsAnte", true},       {"geditBlindsSmallBlind", true},
    {"geditBlindsBigBlind", true}, {"geditBlindsHandsCount", true}, {"geditBlindsSmallestChipValue", true},
};
static_assert(std::size(BlindColumns) == BlindFieldCount);

using TFieldColumns = std::span<const TFieldColumn>;

TcxGridColumn* FindColumn(const TcxGridTableView& view, const TFieldColumn& field) {
    return qobject_cast<TcxGridColumn*>(view.Owner()->FindComponent(field.Name));
}

void PrepareColumns(const TcxGridTableView& view, TFieldColumns fields) {
    for (const TFieldColumn& field : fields) {
        TcxGridColumn* column = FindColumn(view, field);
        column->DataBinding()->ApplyValueTypeClass(field.IsNumber ? ValueType<TcxIntegerValueType>()
                                                                  : ValueType<TcxStringValueType>());
        if (column->Properties())
            column->Properties()->UseMouseWheel = false; // the wheel scrolls the rows instead
        if (auto* comboBox = qobject_cast<TcxComboBoxProperties*>(column->Properties())) {
            comboBox->Items()->Clear();
            for (const char* word : field.Words)
                comboBox->Items()->Add(word);
        }
    }
}

void ShowRows(const TcxGridTableView& view, TFieldColumns fields, const TFieldRows& rows) {
    TcxCustomDataController& data = *view.DataController();
    data.ChangeStoredRecordCount(int(rows.size()));
    TcxDataUpdate update(data);
    for (int record = 0; record < int(rows.size()); ++record)
        for (int i = 0; i < int(fields.size()); ++i) {
            const QString& text = rows[record][i];
            data.ChangeValueAt(record, FindColumn(view, fields[i])->Index(),
                               text.isEmpty() ? TVariant::Null() : TVariant(text));
        }
    update.Close();
    if (data.CurrentRowIndex() < 0)
        data.MoveToRow(0); // so that keys and navigator have something to begin with
}

TFieldRows ReadRows(const TcxGridTableView& view, TFieldColumns fields) {
    const TcxCustomDataController& data = *view.DataController();
    TFieldRows rows(data.StoredRecordCount());
    for (int record = 0; record < int(rows.size()); ++record)
        for (const TFieldColumn& field : fields)
            rows[record] << VarToStr(data.ValueAt(record, FindColumn(view, field)->Index()));
    return rows;
}

TVariant SettingOf(const TcxCustomEdit* edit) {
    if (const auto* spinEdit = qobject_cast<const TcxSpinEdit*>(edit))
        return spinEdit->Value().ToInteger(); // raises when no game can hold it
    if (const auto* group = qobject_cast<const TcxRadioGroup*>(edit))
        return group->Properties()->ValueOfIndex(group->ItemIndex());
    return edit->EditValue();
}

} // namespace

void TdlgCustomGame::FormCreate(QObject*) {
    PrepareColumns(*gridviewPlayers, PlayerColumns);
    PrepareColumns(*gridviewBlinds, BlindColumns);
    gridviewBlinds->DataController()->OnBeforePost = [this](QObject*) { CompleteBlinds(); };
    LoadGameSettings();
}

// When the dialog opens again, the focus may still be on the button that closed it. Ctrl+Tab changes pages
// only from within pageControl.
void TdlgCustomGame::FormShow(QObject*) {
    if (!ActiveControl() || !pageControl->ContainsControl(ActiveControl()))
        SetActiveControl(pageControl);
}

// The control for "SmallBlind" is editSmallBlind, that for "GameType" is rgrpGameType.
TcxCustomEdit* TdlgCustomGame::SettingEdit(const char* key) const {
    TComponent* edit = FindComponent(QStringLiteral("edit") + key);
    return qobject_cast<TcxCustomEdit*>(edit ? edit : FindComponent(QStringLiteral("rgrp") + key));
}

void TdlgCustomGame::ShowSettings() {
    for (const auto& [key, value] : Game_.Settings)
        SettingEdit(key)->SetEditValue(value);
}

void TdlgCustomGame::ShowPlayers() {
    ShowRows(*gridviewPlayers, PlayerColumns, Game_.Players);
}

void TdlgCustomGame::ShowBlinds() {
    ShowRows(*gridviewBlinds, BlindColumns, Game_.Blinds);
}

void TdlgCustomGame::LoadGameSettings() {
    Game_ = ReadCustomGame(ReadSettings());
    ShowSettings();
    ShowPlayers();
    ShowBlinds();
}

// A button that is pressed by Enter or its letter takes no focus, so an editor may still hold text that it
// hasn't posted.
void TdlgCustomGame::TakeWhatIsTyped() {
    if (ActiveControl() && !ActiveControl()->PostInput())
        throw EAbort();
    gridviewPlayers->Controller().CloseEditing();
    gridviewBlinds->Controller().CloseEditing();
}

void TdlgCustomGame::SaveGameSettings() {
    TakeWhatIsTyped();
    for (auto& [key, value] : Game_.Settings)
        value = SettingOf(SettingEdit(key));
    Game_.Players = ReadRows(*gridviewPlayers, PlayerColumns);
    Game_.Blinds = ReadRows(*gridviewBlinds, BlindColumns);
    try {
        Game_.Complete();
    } catch (const EPlayerIncomplete& error) {
        GoToPlayer(error.Player, error.Field);
        throw;
    }
    ShowSettings();
    ShowPlayers();
    ShowBlinds();
    try {
        TIniFile settings = SettingsFile();
        WriteCustomGame(settings, Game_);
    } catch (const Exception& error) {
        ShowMessage("The game can be played until you quit, but it wasn't saved.\n\n" + error.Message());
    }
}

TGameSetup TdlgCustomGame::GameSetup() const {
    TIniFile settings = TIniFile::InMemory();
    WriteCustomGame(settings, Game_);
    return ReadGameSetup(settings);
}

void TdlgCustomGame::GoToPlayer(int player, TPlayerField field) {
    pageControl->SetActivePage(tabPlayers);
    TcxCustomDataController& data = *gridviewPlayers->DataController();
    if (data.RowOfRecord(player, /*makeVisible*/ true) < 0)
        data.Filter()->SetActive(false); // the filter hides the player
    TcxGridTableController& controller = gridviewPlayers->Controller();
    controller.MoveFocusToRow(data.RowOfRecord(player, /*makeVisible*/ true));
    controller.PutFocusedItem(FindColumn(*gridviewPlayers, PlayerColumns[field]));
    gridviewPlayers->Site()->SetFocus();
}

void TdlgCustomGame::CompleteBlinds() {
    TcxDataControllerEditing& editing = gridviewBlinds->DataController()->Editing();
    QStringList level;
    for (const TFieldColumn& field : BlindColumns)
        level << VarToStr(
            editing.EditedValue(FindColumn(*gridviewBlinds, field)->Index(), TcxEditedForm::Value));
    const QStringList typed = level;
    CompleteLevel(level);
    for (int field = 0; field < BlindFieldCount; ++field)
        if (level[field] != typed[field])
            editing.PutEditValue(FindColumn(*gridviewBlinds, BlindColumns[field])->Index(), level[field],
                                 TcxEditedForm::Value);
}

void TdlgCustomGame::cmdStartGameClick(QObject*) {
    SaveGameSettings();
    ModalResult = mrOk;
}

void TdlgCustomGame::cmdGenerateBlindsClick(QObject*) {
    TakeWhatIsTyped();
    Game_.Blinds = TourneyBlinds(editSmallBlind->Value().ToInteger(), editBigBlind->Value().ToInteger());
    ShowBlinds();
    pageControl->SetActivePage(tabBlinds);
}

void TdlgCustomGame::cmdGenerateDefaultPlayersClick(QObject*) {
    TakeWhatIsTyped();
    Game_.Players = DefaultPlayers();
    ShowPlayers();
    pageControl->SetActivePage(tabPlayers);
}
