#pragma once

#include "../data/QtTable.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QScrollBar>
#include <QTableView>
#include <QWheelEvent>

// The same records with the same look in Qt's own table.
class TEditableModel : public TModel {
public:
    using TModel::TModel;

    int columnCount(const QModelIndex& parent) const override { return 2 * TModel::columnCount(parent); }
    QVariant data(const QModelIndex& cell, int role) const override {
        if (role == Qt::EditRole)
            role = Qt::DisplayRole;
        return TModel::data(index(cell.row(), cell.column() % ColumnCount), role);
    }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override {
        return role == Qt::DisplayRole && orientation == Qt::Horizontal
                   ? QVariant(QStringLiteral("Column %1").arg(section))
                   : QVariant();
    }
    Qt::ItemFlags flags(const QModelIndex& cell) const override {
        return TModel::flags(cell) | Qt::ItemIsEditable;
    }
    bool setData(const QModelIndex& cell, const QVariant& value, int) override {
        SetText(cell.row(), value.toString());
        emit dataChanged(cell, cell);
        return true;
    }
};

class TQtTable {
public:
    explicit TQtTable(int count) : Model_(count) {
        Proxy_.setSourceModel(&Model_);
        View_.setModel(&Proxy_);
        View_.verticalHeader()->hide();
        View_.verticalHeader()->setMinimumSectionSize(18);
        View_.verticalHeader()->setDefaultSectionSize(18);
        View_.horizontalHeader()->setDefaultSectionSize(150);
        View_.resize(1600, 1000);
        View_.show();
        View_.activateWindow();
        QApplication::processEvents();
    }

    void Repaint() {
        View_.viewport()->update();
        QApplication::processEvents();
    }
    void Wheel(int delta) {
        const QPointF at(200, 300);
        QWheelEvent event(at, View_.viewport()->mapToGlobal(at), {}, {0, delta}, Qt::NoButton, Qt::NoModifier,
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(View_.viewport(), &event);
        QApplication::processEvents();
    }
    void DragThumb(int steps) {
        QScrollBar* bar = View_.verticalScrollBar();
        for (int i = 0; i <= steps; ++i) {
            bar->setSliderPosition(int(qint64(bar->maximum()) * i / steps));
            QApplication::processEvents();
        }
        bar->setSliderPosition(0);
        QApplication::processEvents();
    }
    void SortByClick(int column) {
        View_.sortByColumn(column, Ascending_ ? Qt::AscendingOrder : Qt::DescendingOrder);
        Ascending_ = !Ascending_;
        QApplication::processEvents();
    }
    void EditCell(QChar text) {
        const QModelIndex cell = View_.model()->index(5, Text);
        View_.setCurrentIndex(cell);
        View_.edit(cell);
        QApplication::processEvents();
        Key(text.toUpper().unicode(), text);
        Key(Qt::Key_Return, "\r");
    }
    void SizeColumn(int width) {
        View_.horizontalHeader()->resizeSection(0, width);
        QApplication::processEvents();
    }

private:
    static void Key(int key, const QString& text) {
        for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key, Qt::NoModifier, text);
            if (QWidget* focused = QApplication::focusWidget())
                QApplication::sendEvent(focused, &event);
        }
        QApplication::processEvents();
    }

    TEditableModel Model_;
    QSortFilterProxyModel Proxy_;
    QTableView View_;
    bool Ascending_ = true;
};
