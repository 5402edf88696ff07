#pragma once

#include "../data/Records.h"

#include "Application.h"
#include "ScriptDesktop.h"
#include "cxControlScrollBar.h"
#include "cxCore.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrid.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"

// Twice the columns of the records, so that they fill the window.
constexpr int GridColumnCount = 2 * ColumnCount;
constexpr int GridColumnWidth = 150;
constexpr TSize GridSize{1600, 1000};

// A window with our grid, as its user sees it.
class TOurTable {
public:
    explicit TOurTable(int count) {
        InitVcl();
        Core_ = std::make_unique<TcxCore>();
        InitEditors();
        InitExtendedEditors();
        Form_ = NewOwned<TForm>(nullptr);
        Form_->SetBorderStyle(Forms::bsNone);
        Form_->SetBounds(0, 0, GridSize.Width, GridSize.Height);
        auto* grid = New<TcxGrid>(Form_.get());
        grid->SetAlign(alClient);
        grid->SetParent(Form_.get());
        auto* level = New<TcxGridLevel>(Form_.get());
        level->SetParentComponent(grid);
        View_ = New<TcxGridTableView>(Form_.get());
        View_->SetParentComponent(grid);
        View_->OptionsView()->SetGroupByBox(false);
        level->SetGridView(View_);
        Load(count);
        Form_->Show();
        desktop.Process();
    }
    ~TOurTable() {
        Form_.reset();
        DoneExtendedEditors();
        DoneEditors();
        Core_.reset();
        DoneVcl();
    }

    void Repaint() {
        View_->Site()->Invalidate();
        desktop.Process();
    }
    void Wheel(int delta) { desktop.Wheel(Site(), {200, 300}, delta); }
    void DragThumb(int steps) {
        TcxControlScrollBar* bar = View_->Site()->VScrollBar();
        const int way = bar->Height() - 60;
        desktop.Press(bar->Handle(), {8, 22});
        for (int i = 0; i <= steps; ++i)
            desktop.MoveTo(bar->Handle(), {8, 22 + way * i / steps});
        desktop.Release(bar->Handle(), {8, 22});
    }
    void SortByClick(int column) {
        desktop.Click(Site(), View_->Layout()->Items[column].Header.Bounds.TopLeft() + TPoint{20, 5});
    }
    void EditCell(QChar text) {
        const auto layout = View_->Layout();
        const TRect cell = layout->CellBounds(layout->Rows[5], layout->Items[Text]);
        desktop.Click(Site(), {cell.Left + 30, cell.Top + 5});
        desktop.Type(text);
        desktop.Key(VK_RETURN);
    }
    void SizeColumn(int width) {
        View_->ColumnAt(0)->SetWidth(width);
        desktop.Process();
    }

private:
    HWND Site() const { return View_->Site()->Handle(); }
    void Load(int count) {
        const TcxValueType* types[ColumnCount] = {
            ValueType<TcxIntegerValueType>(), ValueType<TcxStringValueType>(),
            ValueType<TcxCurrencyValueType>(), ValueType<TcxDateTimeValueType>(),
            ValueType<TcxBooleanValueType>()};
        TcxCustomDataController& data = *View_->DataController();
        TcxDataUpdate update(data);
        for (int i = 0; i < GridColumnCount; ++i) {
            TcxGridColumn* column = View_->CreateColumn();
            column->SetCaption(QStringLiteral("Column %1").arg(i));
            column->SetWidth(GridColumnWidth);
            data.SetItemValueType(i, types[i % ColumnCount]);
        }
        data.ChangeStoredRecordCount(count);
        int row = 0;
        for (const TRecord& record : MakeRecords(count)) {
            const TVariant values[ColumnCount] = {record.Number, record.Text,
                                                  TVariant::Currency(record.Money),
                                                  TVariant::Date(record.Day), record.Flag};
            for (int i = 0; i < GridColumnCount; ++i)
                data.ChangeValueAt(row, i, values[i % ColumnCount]);
            ++row;
        }
        update.Close();
    }

    std::unique_ptr<TcxCore> Core_;
    Owned<TForm> Form_;
    TcxGridTableView* View_ = nullptr;
};
