#pragma once

#include "Dragging.h"
#include "ListBoxes.h"
#include "ScrollBars.h"

#include <functional>

class TcxCanvas;

// Does one thing, once, in whatever event it is bound to. It has a method for each type of event.
class TDeadlyHandler : public QObject {
    Q_OBJECT

public:
    bool Bind(TEventBase& event); // false: there is no method for it

    std::function<void()> Act;
    int Calls = 0;

    Q_INVOKABLE void Notify(QObject*) { Do(); }
    Q_INVOKABLE void CanResize(QObject*, int&, int&, bool&) { Do(); }
    Q_INVOKABLE void ContextPopup(QObject*, const TPoint&, bool&) { Do(); }
    Q_INVOKABLE void DragDrop(QObject*, QObject*, int, int) { Do(); }
    Q_INVOKABLE void DragOver(QObject*, QObject*, int, int, ControlTypes::TDragState, bool&) { Do(); }
    Q_INVOKABLE void StartDrag(QObject*, TDragObject*&) { Do(); }
    Q_INVOKABLE void StartDock(QObject*, TDockDragObject*&) { Do(); }
    Q_INVOKABLE void Editing(QObject*, bool&) { Do(); }
    Q_INVOKABLE void Key(QObject*, int&, Messages::TShiftState) { Do(); }
    Q_INVOKABLE void KeyPress(QObject*, QChar&) { Do(); }
    Q_INVOKABLE void Mouse(QObject*, Messages::TMouseButton, Messages::TShiftState, int, int) { Do(); }
    Q_INVOKABLE void MouseMove(QObject*, Messages::TShiftState, int, int) { Do(); }
    Q_INVOKABLE void MouseWheel(QObject*, Messages::TShiftState, int, const TPoint&, bool&) { Do(); }
    Q_INVOKABLE void MouseWheelUpDown(QObject*, Messages::TShiftState, const TPoint&, bool&) { Do(); }
    Q_INVOKABLE void DrawItem(QObject*, int, const TRect&, ListBoxes::TOwnerDrawState) { Do(); }
    Q_INVOKABLE void DrawCxItem(QObject*, TcxCanvas&, int, const TRect&, ListBoxes::TOwnerDrawState) { Do(); }
    Q_INVOKABLE void ListData(QObject*, int, QString&) { Do(); }
    Q_INVOKABLE void ListDataFind(QObject*, const QString&, int&) { Do(); }
    Q_INVOKABLE void ListDataObject(QObject*, int, QObject*&) { Do(); }
    Q_INVOKABLE void MeasureItem(QObject*, int, int&) { Do(); }
    Q_INVOKABLE void Scroll(QObject*, ScrollBars::TScrollCode, int&) { Do(); }

private:
    void Do();
};
