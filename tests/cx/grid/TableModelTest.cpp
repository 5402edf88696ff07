#include "FormText.h"
#include "GridFixture.h"
#include "cxCheckBoxViews.h"
#include "cxColorComboBoxProperties.h"
#include "cxComboBox.h"
#include "cxEditRegisteredRepositoryItems.h"
#include "cxGridDataCells.h"
#include "cxGridRecordDetails.h"
#include "cxGridTableSummary.h"
#include "cxGridViews.h"
#include "cxImageComboBoxViews.h"
#include "cxLabelViews.h"
#include "cxMaskEdit.h"
#include "cxSpinEdit.h"
#include "cxStoredTexts.h"
#include "cxTextEditViews.h"

// What a table is set to, what it holds, and how both are stored.

TEST(StoredTexts, KeepFlagsSetsAndBytes) {
    const QStringList names = {"fcoCaseInsensitive", "fcoShowOperatorDescription", "fcoSoftNull",
                               "fcoSoftCompare"};
    EXPECT_EQ(SetToStoredText(0b1001, names), "[fcoCaseInsensitive,fcoSoftCompare]");
    EXPECT_EQ(SetFromStoredText("[fcosoftcompare, fcoSoftNull]", names), 0b1000u);
    EXPECT_EQ(SetFromStoredText("[]", names), 0u);
    EXPECT_THROW(SetFromStoredText("fcoSoftNull", names), EPropertyConvertError);
    EXPECT_THROW(SetFromStoredText("[", names), EPropertyConvertError);
    EXPECT_THROW(SetToStoredText(0b10000, names), EPropertyConvertError);
    EXPECT_TRUE(BooleanFromStoredText("true"));
    EXPECT_THROW(BooleanFromStoredText("yes"), EPropertyConvertError);
    EXPECT_EQ(BytesToHexText(QByteArray("\0\xFF", 2)), "00FF");
    EXPECT_EQ(HexTextToBytes("00ffF"), QByteArray("\0\xFF", 2));
    EXPECT_THROW(HexTextToBytes("0G"), EcxHexStringConvertError);
}

TEST_F(GridTest, ReadsAndWritesTheSettingsOfATable) {
    RegisterClasses<TcxGrid, TcxGridLevel, TcxGridTableView, TcxGridColumn>();
    const QString text = R"(object Form: TForm
  object Grid: TcxGrid
    RootLevelOptions.DetailTabsPosition = dtpTop
    object View: TcxGridTableView
      DataController.Summary.FooterSummaryItems = <
        item
          Kind = skSum
          Column = Price
        end>
      OptionsBehavior.FocusCellOnTab = True
      OptionsBehavior.IncSearchItem = Price
      OptionsCustomize.ColumnMoving = False
      OptionsSelection.MultiSelect = True
      OptionsView.GroupByBox = False
      OptionsView.NewItemRow = True
      OptionsView.NewItemRowInfoText = 'Click here to add a new blind'
      Preview.Column = Notes
      Preview.Visible = True
      object Player: TcxGridColumn
        IsCaptionAssigned = True
        PropertiesClassName = 'TcxComboBoxProperties'
        Properties.DropDownRows = 5
        Options.Sorting = False
        Width = 300
        SortOrder = soDescending
      end
      object Price: TcxGridColumn
        Caption = 'Price'
        Visible = False
        MinWidth = 50
        GroupIndex = 0
      end
      object Notes: TcxGridColumn
      end
    end
    object Level: TcxGridLevel
      GridView = View
      object Evenings: TcxGridLevel
        Caption = 'Evenings'
        MaxDetailHeight = 200
        Options.DetailFrameWidth = 0
        Options.DetailTabsPosition = dtpLeft
      end
    end
  end
end
)";
    const Owned<TForm> form(New<TForm>(nullptr));
    ReadFormText(text, form.get());
    const auto* view = qobject_cast<TcxGridTableView*>(form->FindComponent("View"));
    ASSERT_EQ(view->Items().size(), 3u);
    EXPECT_EQ(qobject_cast<TcxComboBoxProperties*>(view->ColumnAt(0)->Properties())->DropDownRows(), 5);
    EXPECT_EQ(view->VisibleItems(), std::vector<TcxCustomGridTableItem*>{view->ColumnAt(0)});
    EXPECT_TRUE(view->DataController()->Editing().NewRowEnabled());
    EXPECT_EQ(view->DataController()->Groups().ItemIndexOfLevel(0), 1);
    const QStringList written = WriteFormText(form.get()).split('\n');
    for (const QString& line : text.split('\n'))
        EXPECT_TRUE(written.contains(line)) << line.toStdString();
}

class TSumsForm : public TForm {
    Q_OBJECT

public:
    int Told = 0;

    Q_INVOKABLE void TableAfterSummary(TcxDataSummary*) { ++Told; }
};

// A form connects its handlers last.
TEST_F(GridTest, TellsOfTheSumsOfAnEmptyTableFromAForm) {
    RegisterClasses<TcxGrid, TcxGridLevel, TcxGridTableView, TcxGridColumn>();
    const Owned<TSumsForm> form(New<TSumsForm>(nullptr));
    ReadFormText("object Form: TForm object Grid: TcxGrid object Table: TcxGridTableView "
                 "DataController.Summary.FooterSummaryItems = <item Kind = skCount Column = Name end> "
                 "DataController.Summary.OnAfterSummary = TableAfterSummary "
                 "object Name: TcxGridColumn end end end end",
                 form.get());
    EXPECT_EQ(form->Told, 1);
}

TEST_F(GridTest, WritesAColumnWithoutAView) {
    const auto column = NewOwned<TcxGridColumn>(nullptr);
    column->SetFooterAlignmentHorz(taRightJustify);
    EXPECT_TRUE(WriteFormText(column.get()).contains("FooterAlignmentHorz = taRightJustify"));
}

TEST_F(GridTest, HasAFrameAroundItsBorder) {
    RegisterClasses<TcxGrid>();
    Form->Show();
    const TSize whole = Grid->ClientRect().Size();
    const struct {
        const char* Settings;
        TPoint Room; // that it takes from both sides
    } cases[] = {{"BorderWidth = 5", {10, 10}},
                 {"BevelInner = bvNone BevelKind = bkTile BevelWidth = 3", {6, 6}},
                 {"BevelEdges = [beLeft, beTop] BevelKind = bkFlat BorderWidth = 1", {4, 4}},
                 {"BevelOuter = bvSpace", {0, 0}}};
    for (const auto& [settings, room] : cases) {
        const Owned<TForm> form(New<TForm>(nullptr));
        const QString text =
            QStringLiteral("object Form: TForm object Grid: TcxGrid Width = 400 Height = 300 %1 end end")
                .arg(settings);
        ReadFormText(text, form.get());
        form->Show();
        const auto* grid = qobject_cast<TcxGrid*>(form->FindComponent("Grid"));
        EXPECT_EQ(grid->ClientRect().Size(), TSize(whole.Width - room.X, whole.Height - room.Y)) << settings;
        EXPECT_TRUE(WriteFormText(form.get()).simplified().contains(settings));
    }
}

TEST_F(GridTest, KeepsTheRulesOfItemsInTheirView) {
    TcxGridColumn* third = Table->CreateColumn();
    EXPECT_EQ(third->ID(), 2);
    EXPECT_THROW(Table->AdoptItem(Name), Exception);
    EXPECT_EQ(Table->Items().size(), 3u);
    Free(third);
    EXPECT_EQ(Table->CreateColumn()->ID(), 2); // the last one is given again
    Name->MoveToIndex(99);
    EXPECT_EQ(Name->Index(), 2);
    EXPECT_EQ(Data().ItemObject(2), Name);

    // Widths
    Number->SetMinWidth(-5);
    EXPECT_EQ(Number->MinWidth(), 0);
    Number->SetWidth(30);
    Number->SetMinWidth(40);
    EXPECT_EQ(Number->Width(), 40);
    Number->SetWidth(10);
    EXPECT_EQ(Number->Width(), 40);
    Number->ForgetAssignedSizes();
    EXPECT_EQ(Number->Width(), 64);
    Number->SetMinWidth(90);
    Number->SetMinWidth(20);
    EXPECT_EQ(Number->Width(), 90);

    // Who hides or forbids the focused one sends the focus on
    Show();
    Number->SetMinWidth(30);
    desktop.Process();
    EXPECT_EQ(Table->Layout()->PlaceOf(Number)->MinWidth, 30);
    Name->ChangeFocusedState(true);
    Name->Options()->SetFocusing(false);
    EXPECT_NE(Table->Controller().FocusedItem(), Name);
    for (TcxCustomGridTableItem* item : Table->Items())
        item->SetVisible(false);
    EXPECT_EQ(Table->Controller().FocusedItem(), nullptr);
    Number->SetVisible(true);
    EXPECT_EQ(Table->Controller().FocusedItem(), Number);
}

TEST_F(GridTest, FitsAColumnToWhatItShows) {
    Fill(11);
    Show();
    const auto fitted = [&](TcxGridColumn* column) {
        column->FitWidthToContent();
        desktop.Process();
        return column->Width();
    };
    const int longest = fitted(Name); // "Player 10"
    Data().ChangeValueAt(3, Name->Index(), "Player 123");
    EXPECT_EQ(fitted(Name), longest + 10);
    Table->OptionsBehavior()->SetBestFitMaxRecordCount(2);
    EXPECT_EQ(fitted(Name), longest - 10); // "Player 0"
    Name->SetCaption("The name of the player");
    const int byHeader = fitted(Name);
    EXPECT_GT(byHeader, 220);
    Data().Summary()->FooterSummaryItems()->AddItem(Number, skCount)->SetFormat("0 'records in all of them'");
    Table->OptionsView()->SetFooter(true);
    EXPECT_GT(fitted(Number), 250);

    Table->OptionsView()->SetFooter(false);
    Table->OptionsView()->SetHeader(false);
    Data().ChangeValueAt(0, Number->Index(), 1234567);
    const int withLine = fitted(Number);
    Table->OptionsView()->SetGridLines(glHorizontal); // the last column still has a line behind it
    EXPECT_EQ(fitted(Number), withLine);

    Data().ChangeValueAt(0, Number->Index(), 1);
    const int digit = fitted(Number);
    Number->SetPropertiesClassName("TcxButtonEditProperties");
    Number->Properties()->Buttons()->Add();
    EXPECT_EQ(fitted(Number), digit); // cells show no buttons
    Number->Options()->SetShowEditButtons(isebAlways);
    EXPECT_GT(fitted(Number), digit);
}

TEST_F(GridTest, ChoosesTheEditorOfAColumn) {
    const auto shown = [&] {
        return ClassOf<TcxCustomEditProperties>::Of(Name->EffectiveProperties()).Name();
    };
    EXPECT_EQ(shown(), "TcxTextEditProperties");
    EXPECT_EQ(Name->EffectiveProperties(), Number->EffectiveProperties());
    Name->SetPropertiesClassName("TcxSpinEditProperties");
    EXPECT_EQ(shown(), "TcxSpinEditProperties");
    struct TComboItem : TcxEditRepositoryItem {
        ClassOf<TcxCustomEditProperties> ItemPropertiesClass() const override {
            return ClassOf<TcxCustomEditProperties>::Of<TcxComboBoxProperties>();
        }
    };
    auto* shared = New<TComboItem>(Form.get());
    Name->SetRepositoryItem(shared);
    EXPECT_EQ(shown(), "TcxComboBoxProperties");
    Free(shared);
    EXPECT_EQ(shown(), "TcxSpinEditProperties");
    Name->SetPropertiesClassName("TNoSuchClass");
    EXPECT_EQ(shown(), "TcxTextEditProperties");
    Fill(1);
    Show();
    Free(DataRepositoryItemsInstance().DefaultItem());
    desktop.Process();
    EXPECT_EQ(shown(), "TcxTextEditProperties");
    Name->DataBinding()->ApplyValueTypeClass(ValueType<TcxBooleanValueType>());
    EXPECT_EQ(shown(), "TcxCheckBoxProperties");
    Name->DataBinding()->ApplyValueTypeClass(ValueType<TcxDateTimeValueType>());
    EXPECT_EQ(shown(), "TcxDateEditProperties");
}

TEST_F(GridTest, ShowsTheTextOfAHandlerWhateverTheEditor) {
    Fill(1);
    Show();
    Name->OnGetDisplayText = [](TcxCustomGridTableItem*, const TcxCustomGridRecord&, QString& text) {
        text = "soon";
    };
    TcxGridDataCells cells(*Table, Table->Site()->DrawingCanvas());
    for (const char* editor : {"TcxTextEditProperties", "TcxSpinEditProperties", "TcxDateEditProperties",
                               "TcxTimeEditProperties", "TcxCalcEditProperties"}) {
        Name->SetPropertiesClassName(editor);
        ASSERT_TRUE(cells.Make(Table->ViewData().RecordAt(0), Name, {}));
        EXPECT_EQ(static_cast<TcxCustomTextEditViewInfo&>(*cells.Cell.EditViewInfo).Text, "soon") << editor;
    }
}

TEST_F(GridTest, ShowsAValueAsItsEditorDoesUntilTheDataOrAHandlerMakeTheText) {
    Table->OptionsView()->SetHeader(false);
    Show();
    TcxGridDataCells cells(*Table, Table->Site()->DrawingCanvas());
    const auto shown = [&] {
        EXPECT_TRUE(cells.Make(Table->ViewData().RecordAt(1), Number, {}));
        TcxCustomEditViewInfo* info = cells.Cell.EditViewInfo;
        const auto* label = dynamic_cast<TcxCustomLabelViewInfo*>(info);
        const auto* image = dynamic_cast<TcxImageComboBoxViewInfo*>(info);
        return label   ? label->Label.Text
               : image ? QStringLiteral("%1 %2").arg(image->Text).arg(image->ImageIndex)
                       : static_cast<TcxCustomTextEditViewInfo*>(info)->Text;
    };
    struct TCase {
        const char *Editor, *ByEditor, *ByData, *Unchanged, *ByHandler;
    };
    for (const TCase& test : std::initializer_list<TCase>{
             {"TcxTextEditProperties", "1", "100 %", "1", "00000007"},
             {"TcxSpinEditProperties", "1.00", "100 %", "1", "00000007"},
             {"TcxCalcEditProperties", "1", "100 %", "1", "00000007"},
             {"TcxCurrencyEditProperties", "$1.00", "100 %", "1", "00000007"},
             {"TcxLabelProperties", "1", "100 %", "1", "00000007"},
             {"TcxColorComboBoxProperties", "1.0.0", "1.0.0", "1.0.0", "00000007"},
             {"TcxImageComboBoxProperties", "Open 5", "Open 5", "Open 5", "00000007 5"},
         }) {
        SCOPED_TRACE(test.Editor);
        Number->OnGetDisplayText = nullptr;
        Number->SetPropertiesClassName(test.Editor);
        if (auto* spin = qobject_cast<TcxSpinEditProperties*>(Number->Properties()))
            spin->SetDisplayFormat("0.00");
        if (auto* color = qobject_cast<TcxColorComboBoxProperties*>(Number->Properties()))
            color->SetDefaultDescription({});
        if (auto* combo = qobject_cast<TcxImageComboBoxProperties*>(Number->Properties())) {
            auto* item = static_cast<TcxImageComboBoxItem*>(combo->Items()->Add());
            item->SetValue(1);
            item->SetDescription("Open");
            item->SetImageIndex(5);
            combo->SetDefaultDescription("Neither");
        }
        Data().SetItemTextStored(Number->Index(), true);
        Fill(2);
        Data().ChangeDisplayTextAt(1, Number->Index(), "100 %");
        EXPECT_EQ(shown(), test.ByData);
        Data().SetItemTextStored(Number->Index(), false);
        Fill(2);
        EXPECT_EQ(shown(), test.ByEditor);
        Number->OnGetDisplayText = [](auto&&...) {};
        EXPECT_EQ(shown(), test.Unchanged);
        const int width = Number->ComputeBestFitWidth();
        Number->OnGetDisplayText = [](TcxCustomGridTableItem*, const TcxCustomGridRecord&, QString& text) {
            text = "00000007";
        };
        EXPECT_EQ(shown(), test.ByHandler);
        EXPECT_GT(Number->ComputeBestFitWidth(), width);
    }
}

TEST_F(GridTest, ShowsATextAsItIsWhereTheEditorTakesNumbers) {
    Fill(1);
    Data().ChangeValueAt(0, Name->Index(), "007");
    Show();
    for (const char* editor : {"TcxSpinEditProperties", "TcxCurrencyEditProperties"}) {
        Name->SetPropertiesClassName(editor);
        TcxGridDataCells cells(*Table, Table->Site()->DrawingCanvas());
        EXPECT_TRUE(cells.Make(Table->ViewData().RecordAt(0), Name, {}));
        EXPECT_EQ(static_cast<TcxCustomTextEditViewInfo*>(cells.Cell.EditViewInfo)->Text, "007") << editor;
    }
}

// The column itself has a plain one, which would show "A".
TEST_F(GridTest, ShowsATextAsTheEditorOfItsRecordDoes) {
    Fill(1);
    Data().ChangeValueAt(0, Name->Index(), "A");
    Show();
    const auto combo = NewOwned<TcxImageComboBoxProperties>(nullptr);
    auto* item = static_cast<TcxImageComboBoxItem*>(combo->Items()->Add());
    item->SetValue("A");
    item->SetDescription("Open");
    Name->SetOnGetProperties(
        [&](auto&&, auto&&, TcxCustomEditProperties*& properties) { properties = combo.get(); });
    TcxGridDataCells cells(*Table, Table->Site()->DrawingCanvas());
    EXPECT_TRUE(cells.Make(Table->ViewData().RecordAt(0), Name, {}));
    EXPECT_EQ(static_cast<TcxCustomTextEditViewInfo*>(cells.Cell.EditViewInfo)->Text, "Open");
}

// A text that isn't of the mask would lose characters there.
TEST_F(GridTest, ShowsTheWholeMaskInClosedCellsIfItTakesTheText) {
    Fill(1);
    Show();
    Name->SetPropertiesClassName("TcxMaskEditProperties");
    auto& mask = *static_cast<TcxMaskEditProperties*>(Name->Properties());
    mask.SetEditMask("(000) 000-0000;0;_");
    TcxGridDataCells cells(*Table, Table->Site()->DrawingCanvas());
    const auto shown = [&](const TVariant& value) {
        Data().ChangeValueAt(0, Name->Index(), value);
        EXPECT_TRUE(cells.Make(Table->ViewData().RecordAt(0), Name, {}));
        return static_cast<TcxCustomTextEditViewInfo*>(cells.Cell.EditViewInfo)->Text;
    };
    EXPECT_EQ(shown("5551234567"), "5551234567");
    mask.SetAlwaysShowBlanksAndLiterals(true);
    const std::pair<TVariant, const char*> texts[] = {{"5551234567", "(555) 123-4567"},
                                                      {"555", "(555) ___-____"},
                                                      {TVariant::Null(), "(___) ___-____"},
                                                      {"555123456789", "555123456789"},
                                                      {"none", "none"}};
    for (const auto& [value, text] : texts)
        EXPECT_EQ(shown(value), text);
}

TEST_F(GridTest, ShowsATextInPlaceOfAValueWhereTheEditorHasTexts) {
    Fill(1);
    Data().ChangeValueAt(0, Number->Index(), TVariant::Null());
    Show();
    TcxGridDataCells cells(*Table, Table->Site()->DrawingCanvas());
    TcxGridDataCellRoom room;
    room.TextWhenEmpty = "<Number>";
    const auto shown = [&]() -> TcxCustomEditViewInfo& {
        EXPECT_TRUE(cells.Make(Table->ViewData().RecordAt(0), Number, room));
        return *cells.Cell.EditViewInfo;
    };
    const auto expect = [&](const char* text) {
        for (const char* editor :
             {"TcxTextEditProperties", "TcxCurrencyEditProperties", "TcxDateEditProperties",
              "TcxImageComboBoxProperties", "TcxColorComboBoxProperties"}) {
            Number->SetPropertiesClassName(editor);
            if (auto* color = qobject_cast<TcxColorComboBoxProperties*>(Number->Properties()))
                color->SetDefaultDescription({});
            EXPECT_EQ(static_cast<TcxCustomTextEditViewInfo&>(shown()).Text, text) << editor;
        }
        Number->SetPropertiesClassName("TcxCheckBoxProperties");
        static_cast<TcxCheckBoxProperties*>(Number->Properties())->SetValueChecked(text);
        EXPECT_EQ(static_cast<TcxCustomCheckBoxViewInfo&>(shown()).Image.State, cbsGrayed) << text;
    };
    expect("<Number>");
    Number->OnGetDisplayText = [](auto&&, auto&&, QString& text) { text = "none"; };
    expect("none");
}

TEST_F(GridTest, MarksWhatIsSearchedForWhereItIsShown) {
    Fill(1);
    Data().ChangeValueAt(0, Number->Index(), 1234);
    Show();
    TcxGridDataCells cells(*Table, Table->Site()->DrawingCanvas());
    const struct {
        const char *Editor, *Typed;
        int Start, Length;
    } cases[] = {{"TcxTextEditProperties", "12", 0, 2},
                 {"TcxCurrencyEditProperties", "1", 1, 1}, // "$1,234.00"
                 {"TcxCurrencyEditProperties", "12", 0, 0}};
    for (const auto& [editor, typed, start, length] : cases) {
        Number->SetPropertiesClassName(editor);
        ASSERT_TRUE(Data().Search().StartSearch(Number->Index(), typed));
        ASSERT_TRUE(cells.Make(Table->ViewData().RecordAt(0), Number, {}));
        const auto& info = static_cast<TcxCustomTextEditViewInfo&>(*cells.Cell.EditViewInfo);
        EXPECT_EQ(info.Selection.Start, start) << info.Text.toStdString();
        EXPECT_EQ(info.Selection.Length, length) << info.Text.toStdString();
    }
}

TEST_F(GridTest, ShowsOnePreviewColumnAcrossTheRows) {
    Name->SetHidden(true);
    Table->Preview()->SetColumn(Name);
    EXPECT_FALSE(Name->Visible());
    EXPECT_EQ(Table->VisibleItems().size(), 1u);
    Name->WriteStoredProperty("Visible", Name->ReadStoredProperty("Visible")); // a layout is restored
    Table->Preview()->SetColumn(Number);
    EXPECT_TRUE(Name->Visible());
    EXPECT_TRUE(Name->Hidden());
    EXPECT_TRUE(Number->Hidden());
    Table->Preview()->SetVisible(true);
    Number->SetPropertiesClassName("TcxCheckBoxProperties"); // a value without a text
    Fill(1);
    Show();
    EXPECT_GT(Table->Layout()->PlaceOfRow(0)->Preview.Height(), 10);
    Number->SetPropertiesClassName("TcxMemoProperties");
    Data().ChangeValueAt(0, Number->Index(), TVariant::Null());
    desktop.Process();
    EXPECT_TRUE(Table->Layout()->PlaceOfRow(0)->Preview.Empty()); // nothing to read, no room
    Free(Number);
    EXPECT_EQ(Table->Preview()->Column(), nullptr);
    EXPECT_FALSE(Table->Preview()->Active());
    Table->Preview()->SetColumn(Name);
    Name->SetParentComponent(New<TcxGridTableView>(Form.get()));
    EXPECT_EQ(Table->Preview()->Column(), nullptr);
}

TEST_F(GridTest, TakesOverAPreviewColumnOnlyTogetherWithTheColumns) {
    Table->Preview()->SetColumn(Number);
    const auto other = NewOwned<TcxGridTableView>(nullptr);
    other->Assign(Table);
    EXPECT_EQ(other->Preview()->Column(), other->Items()[1]);
    other->SetPreview(Table->Preview());
    EXPECT_EQ(other->Preview()->Column(), nullptr);
}

TEST_F(GridTest, LeavesTheColumnsBeforeASizedOneAsTheyAre) {
    TcxGridColumn* third = AddColumn("Third", ValueType<TcxStringValueType>());
    Table->OptionsView()->SetColumnAutoWidth(true);
    Show();
    const int room = Table->Layout()->RowsArea.Width();
    for (TcxGridColumn* column : {Name.data(), Number.data(), third})
        column->SetWidth(room / 3);
    desktop.Process();
    TcxGridViewUpdate update(*Table); // the layout stays the old one meanwhile
    Name->SetWidthWhileSizing(room / 2);
    update.Close();
    EXPECT_EQ(Name->Width(), room / 2);
    EXPECT_NEAR(Number->Width(), room / 4, 1);
    third->SetWidthWhileSizing(room / 2); // from all before it
    EXPECT_EQ(third->Width(), room / 2);
    EXPECT_NEAR(Name->Width(), room / 3, 1);
    EXPECT_NEAR(Number->Width(), room / 6, 1);
}

TEST_F(GridTest, TellsWhatItsRecordsAre) {
    Fill(6);
    for (int i = 0; i < 6; ++i)
        Data().ChangeValueAt(i, Number->Index(), i % 2);
    Number->SetGroupIndex(0);
    const TcxCustomGridTableViewData& records = Table->ViewData();
    ASSERT_EQ(records.RecordTotal(), 2);
    const TcxCustomGridRecord group = records.RecordAt(0);
    EXPECT_EQ(group.GroupText(), "Number : 0");
    Data().Summary()->DefaultGroupSummaryItems()->AddItem(Name, skCount);
    EXPECT_EQ(group.GroupText(), "Number : 0 (COUNT=3)");
    EXPECT_FALSE(records.RecordForDataRecord(2));

    EXPECT_EQ(Table->ViewData().UnfoldAll(), 8);
    EXPECT_EQ(records.RecordForDataRecord(2).RowIndex(), 2);
    EXPECT_EQ(records.RecordAt(2).OwningRecord(), group);
    EXPECT_TRUE(records.RecordAt(3).IsLastInGroup());
    EXPECT_FALSE(records.RecordAt(2).IsLastInGroup());
    EXPECT_FALSE(group.OwningRecord());

    Name->OnGetDisplayText = [](TcxCustomGridTableItem*, const TcxCustomGridRecord& record, QString& text) {
        text += QString::number(record.RowIndex());
    };
    EXPECT_EQ(records.RecordAt(1).DisplayTextFor(Name->Index()), "Player 01");
    Table->ViewData().FoldUpAll();
    EXPECT_EQ(records.RecordTotal(), 2);
    Number->SetPropertiesClassName("TcxImageComboBoxProperties"); // without an item for these values
    EXPECT_TRUE(records.RecordAt(0).GroupText().startsWith("Number :  ("));
    Number->SetPropertiesClassName("");

    EXPECT_FALSE(records.NewItemRecord());
    Table->OptionsView()->SetNewItemRow(true);
    EXPECT_TRUE(records.NewItemRecord().HasDataCells());
}

TEST_F(GridTest, OpensAllGroupsInOneStepAndAsksForEachMaster) {
    Fill(6);
    for (int i = 0; i < 6; ++i)
        Data().ChangeValueAt(i, Number->Index(), i % 2);
    Number->SetGroupIndex(0);
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(Table->Level());
    auto* pattern = New<TcxGridTableView>(Form.get());
    pattern->SetParentComponent(Grid);
    level->SetGridView(pattern);
    int changes = 0;
    QList<int> asked;
    Data().OnDataChanged = [&](QObject*) { ++changes; };
    Data().OnDetailExpanding = [&](QObject*, int record, bool& allow) {
        asked << record;
        allow = record != 2;
    };
    EXPECT_EQ(Table->ViewData().UnfoldAll(), 8);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(asked, QList({0, 2, 4, 1, 3, 5}));
    EXPECT_TRUE(Table->ViewData().RecordForDataRecord(0).IsUnfolded());
    EXPECT_FALSE(Table->ViewData().RecordForDataRecord(2).IsUnfolded());

    asked.clear();
    Data().OnDetailCollapsing = [&](QObject*, int record, bool&) { asked << record; };
    Table->ViewData().FoldUpAll();
    EXPECT_EQ(Table->ViewData().RecordTotal(), 2);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(asked, QList({5, 3, 1, 4, 0}));
}

TEST_F(GridTest, LeavesGroupsWithinClosedOnesOpenUnlessToldToCloseThem) {
    Fill(4);
    for (int i = 0; i < 4; ++i)
        Data().ChangeValueAt(i, Number->Index(), i % 2);
    Number->SetGroupIndex(0);
    Name->SetGroupIndex(1);
    TcxCustomGridTableViewData& records = Table->ViewData();
    for (const bool recurse : {false, true}) {
        records.UnfoldAll();
        records.RecordAt(0).FoldUp();
        records.FoldUpAll(recurse);
        EXPECT_EQ(records.RecordTotal(), 2);
        records.RecordAt(1).Unfold();
        EXPECT_EQ(records.RecordTotal(), 4); // its groups could be seen
        records.RecordAt(0).Unfold();
        EXPECT_EQ(records.RecordTotal(), recurse ? 6 : 8);
    }
}

TEST_F(GridTest, TellsWhichRecordGetsTheFocus) {
    Fill(5);
    Table->OptionsView()->SetNewItemRow(true);
    Show();
    QStringList told;
    Table->OnFocusedRecordChanged = [&](TcxCustomGridTableView*, const TcxCustomGridRecord& previous,
                                        const TcxCustomGridRecord& focused, bool newItemRow) {
        const auto name = [](const TcxCustomGridRecord& record) {
            return record ? QString::number(record.RowIndex()) : QStringLiteral("none");
        };
        told << name(previous) + " to " + name(focused) + (newItemRow ? " new" : "");
    };
    Data().MoveToRow(3);
    Data().Editing().SetNewRowFocused(true);
    Data().MoveToRow(1);
    Data().MoveToRow(-1);
    Data().Editing().SetNewRowFocused(true);
    EXPECT_EQ(told, QStringList({"none to 3", "3 to -1 new", "-1 to 1 new", "1 to none", "none to -1 new"}));
}

// Whatever comes first in them, copies and stored layouts sort and group by the same columns in the same
// order.
TEST_F(GridTest, CopiesAndLayoutsKeepTheOrdersOfColumns) {
    for (const char* caption : {"C", "D"})
        AddColumn(caption, ValueType<TcxStringValueType>());
    const auto orderOf = [](const TcxGridTableView& view, const TcxSortingFieldList& fields) {
        QStringList captions;
        for (const auto& entry : fields.Entries())
            captions << view.Items()[entry.Field->FieldIndex()]->Caption();
        return captions.join(' ');
    };
    const auto describe = [&](const TcxGridTableView& view) {
        QStringList columns;
        for (const TcxCustomGridTableItem* item : view.Items())
            columns << item->Caption();
        const TcxCustomDataControllerInfo& info = view.DataController()->Info();
        return columns.join(' ') + " | " + orderOf(view, info.SortingFields()) + " | " +
               orderOf(view, info.GroupingFields());
    };
    const auto arrange = [this](const std::vector<int>& places) {
        const std::vector<TcxCustomGridTableItem*> items = Table->Items();
        Data().ClearSortOrders(/*keepGroupedItems*/ false);
        for (const int place : places)
            items[place]->SetGroupIndex(-1);
        for (const int place : places) {
            if (place != 0) // that one is grouped, but not sorted
                items[place]->SetSortOrder(soDescending);
            items[place]->SetGroupIndex(3);
            items[place]->MoveToIndex(3);
        }
    };
    std::vector<int> places = {0, 1, 2, 3};
    do {
        arrange(places);
        const QString wanted = describe(*Table);
        const auto copy = NewOwned<TcxGridTableView>(nullptr);
        copy->Assign(Table);
        EXPECT_EQ(describe(*copy), wanted);

        std::vector<std::tuple<TcxCustomGridTableItem*, QString, TVariant>> layout;
        for (TcxCustomGridTableItem* item : Table->Items())
            for (const QString& name : item->ListStoredProperties())
                layout.emplace_back(item, name, item->ReadStoredProperty(name));
        for (const bool isGrouped : {true, false}) {
            arrange({2, 0, 3, 1});
            for (int i = 0; !isGrouped && i < 4; ++i)
                Table->Items()[i]->SetGroupIndex(-1);
            for (const auto& [item, name, value] : layout)
                item->WriteStoredProperty(name, value);
            EXPECT_EQ(describe(*Table), wanted);
        }
    } while (std::ranges::next_permutation(places).found);
}

TEST_F(GridTest, FiltersTheSameColumnAfterItsFormWasStored) {
    InitGridViews();
    Table->SetName("Table");
    Name->SetName("NameColumn");
    Number->SetName("NumberColumn");
    Number->DataBinding()->AddFilterCriterion(nullptr, focGreater, 5, {}, /*replaceExisting*/ true);
    Number->MoveToIndex(0);
    const auto copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(Form.get()), copy.get());
    const auto* read = qobject_cast<TcxGridTableView*>(copy->FindComponent("Table"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->DataController()->Filter()->BuildCaption(), "(Number > 5)");
}

// Numbers that a program gives its columns change with them.
TEST_F(GridTest, PutsStoredFiltersAndSumsOnColumnsOfTheSameName) {
    Table->StoresFilter = Table->StoresSummary = true;
    Name->SetName("NameColumn");
    Number->SetName("NumberColumn");
    Name->DataBinding()->AddFilterCriterion(nullptr, focLess, "X", {}, /*replaceExisting*/ true);
    Number->DataBinding()->AddFilterCriterion(nullptr, focGreater, 5, {}, /*replaceExisting*/ false);
    const TcxDataSummaryItem* sum = Data().Summary()->FooterSummaryItems()->AddItem(Number, skSum);

    for (const auto& [columns, filter] :
         {std::pair(QStringList{"New", "Number", "Name"}, "(Name < X) and (Number > 5)"),
          {{"New", "Newer", "Number"}, "(Number > 5)"},
          {{"New", "Newer"}, ""}}) {
        const auto owner = NewOwned<TForm>(nullptr);
        auto* view = New<TcxGridTableView>(owner.get());
        view->StoresFilter = view->StoresSummary = true;
        for (const QString& caption : columns) {
            TcxGridColumn* column = view->CreateColumn();
            column->SetName(caption + "Column");
            column->SetCaption(caption);
        }
        view->WriteStoredProperty("Filter", Table->ReadStoredProperty("Filter"));
        EXPECT_EQ(view->DataController()->Filter()->BuildCaption(), filter);

        auto* restored =
            dynamic_cast<TcxGridTableSummaryItem*>(view->CreateStoredChild("FooterSummaryItem0", ""));
        const auto& stored = static_cast<const TcxGridTableSummaryItem&>(*sum);
        for (const QString& name : stored.ListStoredProperties())
            restored->WriteStoredProperty(name, stored.ReadStoredProperty(name));
        EXPECT_EQ(restored->Column(), view->ItemByStoredName("NumberColumn"));
        EXPECT_EQ(restored->Kind(), skSum);
    }
}

TEST_F(GridTest, KeepsItsFilterAndSumsInAStoredLayout) {
    Fill(10);
    Table->StoresFilter = Table->StoresSummary = true;
    Name->SetName("NameColumn");
    Number->SetName("NumberColumn");
    Number->DataBinding()->AddFilterCriterion(nullptr, focGreater, 5, {}, /*replaceExisting*/ true);
    Data().Filter()->SetActive(true);
    Data().Summary()->FooterSummaryItems()->AddItem(Number, skSum);
    Data().Summary()->SetOptions(soNullIgnore);
    ASSERT_EQ(Data().RowTotal(), 4);

    std::map<QString, TVariant> stored;
    for (const QString& name : Table->ListStoredProperties())
        stored[name] = Table->ReadStoredProperty(name);
    EXPECT_EQ(stored["SummaryOptions"], TVariant("[soNullIgnore]"));
    EXPECT_TRUE(VarToStr(stored["Filter"]).startsWith("Hex:"));
    Number->DataBinding()->ClearFilter();
    Data().Filter()->SetActive(false);
    ASSERT_EQ(Data().RowTotal(), 10);
    for (const auto& [name, value] : stored)
        Table->WriteStoredProperty(name, value);
    EXPECT_EQ(Data().RowTotal(), 4);
    EXPECT_THROW(Table->WriteStoredProperty("FilterActive", "yes"), EPropertyConvertError);

    QStringList children;
    for (const TcxGridStoredChild& child : Table->ListStoredChildren())
        children << child.Name;
    EXPECT_EQ(children, QStringList({"NameColumn", "NumberColumn", "FooterSummaryItem0"}));
    EXPECT_EQ(Table->CreateStoredChild("SummaryGroup0_Item0", ""), nullptr);
    ASSERT_NE(Table->CreateStoredChild("SummaryGroup0", ""), nullptr);
    auto* link =
        dynamic_cast<TcxGridTableSummaryGroupItemLink*>(Table->CreateStoredChild("SummaryGroup0_Link0", ""));
    ASSERT_NE(link, nullptr);
    for (const auto& [text, column] :
         {std::pair("NumberColumn", Number), {"", nullptr}, {"NameColumn", Name}}) {
        link->WriteStoredProperty("Column", text);
        EXPECT_EQ(link->Column(), column) << text;
    }
}

TEST_F(GridTest, SortsByNoMoreColumnsAfterItsFormWasStored) {
    InitGridViews();
    Table->SetName("Table");
    Name->SetSortOrder(soDescending);
    Number->SetGroupIndex(0);
    const auto copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(Form.get()), copy.get());
    const auto* read = qobject_cast<TcxGridTableView*>(copy->FindComponent("Table"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Items()[0]->SortOrder(), soDescending);
    EXPECT_EQ(read->Items()[1]->GroupIndex(), 0);
    EXPECT_EQ(read->Items()[1]->SortIndex(), -1);
}

TEST_F(GridTest, OrdersItemsAsItsChildren) {
    Table->SetChildOrder(Number, 0);
    EXPECT_EQ(Table->Items(), (std::vector<TcxCustomGridTableItem*>{Number, Name}));
}

TEST_F(GridTest, FitsColumnsBeforeItIsSeen) {
    Fill(3);
    Name->FitWidthToContent();
    const int width = Name->Width();
    Show();
    Name->SetWidth(200);
    Name->FitWidthToContent();
    EXPECT_EQ(Name->Width(), width);
}

// Programs end the editors before they free their forms.
TEST_F(GridTest, GoesWithoutSortingItsRecordsAnew) {
    Fill(5);
    Name->SetSortOrder(soAscending);
    Number->SetGroupIndex(0);
    Show();
    DoneEditors();
    Free(Grid);
    EXPECT_FALSE(Table);
}

#include "TableModelTest.moc"
