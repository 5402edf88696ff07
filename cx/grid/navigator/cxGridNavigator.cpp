#include "cxGridNavigator.h"

#include "Guards.h"
#include "cxGridCustomTableView.h"
#include "cxGridSite.h"

TcxGridNavigator::TcxGridNavigator(TcxCustomGridTableView& view)
    : View_(view), Buttons_(NewOwned<TcxNavigatorControlButtons>(&view, this)), Row_(*Buttons_) {
    Buttons_->ConfirmDelete = false; // the view itself asks
    Buttons_->OnChange = [this] { View_.PostSizeChange(); };
}

// Its place

int TcxGridNavigator::Width() const {
    const TcxCustomGridTableOptionsView* options = View_.OptionsView();
    return options->Navigator()
               ? Row_.NaturalWidth(View_.ViewLookAndFeelPainter()) + options->NavigatorOffset()
               : 0;
}

void TcxGridNavigator::Place() {
    TRect bounds = View_.Layout()->Navigator;
    if (!bounds.Empty())
        bounds.Right = std::max(bounds.Right - View_.OptionsView()->NavigatorOffset(), bounds.Left);
    Row_.PlaceIn(View_.Site(), bounds);
}

void TcxGridNavigator::Paint(TcxCanvas& canvas) {
    const TRect strip = View_.Layout()->Navigator;
    if (!canvas.IsAreaVisible(strip))
        return;
    canvas.FillColor(strip, clBtnFace);
    Row_.Paint(canvas);
    canvas.CutClipRect(strip);
}

void TcxGridNavigator::MouseMove(TPoint point) {
    Row_.ShowHint = View_.OptionsBehavior()->NavigatorHints;
    Row_.MouseMove(point);
}

// The records

bool TcxGridNavigator::IsBOF() const {
    return View_.DataHooks().IsAtBOF();
}

bool TcxGridNavigator::IsEOF() const {
    return View_.DataHooks().IsAtEOF();
}

bool TcxGridNavigator::CanInsert() const {
    return View_.Controller().InsertAllowed();
}

bool TcxGridNavigator::CanDelete() const {
    return View_.Controller().DeleteAllowed();
}

bool TcxGridNavigator::CanEdit() const {
    return View_.Controller().CellEditingAllowed();
}

bool TcxGridNavigator::IsEditing() const {
    return View_.DataController()->Editing().InEditState();
}

bool TcxGridNavigator::IsBookmarkAvailable() const {
    return View_.DataController()->HasSavedRecord();
}

void TcxGridNavigator::DoAction(TcxNavigatorButtonIndex button) {
    WhileAlive(
        &View_, [&] { Perform(button); }, [&] { View_.Controller().Editing().EndTyping(); });
}

void TcxGridNavigator::Perform(TcxNavigatorButtonIndex button) {
    TcxCustomGridTableController& controller = View_.Controller();
    TcxCustomDataController* data = View_.DataController();
    switch (button) {
    case nbFirst:
        return controller.MoveToFirstRecord();
    case nbPriorPage:
        return controller.PageBackward();
    case nbPrior:
        return controller.StepToPriorRecord();
    case nbNext:
        return controller.StepToNextRecord();
    case nbNextPage:
        return controller.PageForward();
    case nbLast:
        return controller.MoveToLastRecord();
    case nbInsert:
        return controller.AddNewRecord(/*append*/ false);
    case nbDelete:
        return controller.DeleteWithConfirmation();
    case nbEdit:
        WhileAlive(
            &View_, [&] { data->Editing().StartEditing(); }, [&] { controller.Editing().ShowEdit(); });
        return;
    case nbPost:
        WhileAlive(
            &View_, [&] { controller.Editing().PostValue(); }, [&] { data->Editing().PostEditing(); },
            [&] { controller.ScrollRecordIntoView(data->CurrentRowIndex()); }); // it may have moved
        return;
    case nbCancel:
        return data->Editing().CancelEditing();
    case nbRefresh:
        return data->RefreshSource();
    case nbSaveBookmark:
        return data->SaveFocusedRecordAndNotify();
    case nbGotoBookmark:
        WhileAlive(
            &View_, [&] { data->RestoreSavedRecordIfAny(); },
            [&] { controller.Selection().SelectFocusedOnly(); });
        return;
    case nbFilter:
        return View_.Filtering()->CustomizeFilter();
    }
}
