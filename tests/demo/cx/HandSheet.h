#pragma once

#include "Database.h"
#include "DbTables.h"
#include "cxGrid.h"
#include "cxGridDBTableView.h"

#include <QTemporaryDir>

// The hands of a long evening in a database file: above a table that loads only those that are seen, below
// one that loads all and groups them. Both show the same record.
class THandSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE THandSheet() = default;
    void Create(TComponent* owner) override;

    void Dress(TcxLookAndFeelKind kind, bool native);

private:
    void OpenHands();
    TcxGridDBTableView* ShowHands(const TRect& bounds);

    QTemporaryDir Folder_;
    Owned<TDatabase> Base_;
    Owned<TDbTable> Hands_;
    Owned<TDataSource> Source_;
    std::vector<TcxGrid*> Grids_;
};
