#pragma once

#include "cxGridCustomTableView.h"

enum TEntryPlace { epAlone, epTable, epBands, epCards, epDataset, epTwoViews, epDetails, epCount };
const char* NameOf(TEntryPlace place);

// What may be set otherwise than usual, for the first column or the whole view.
enum TEntrySettings {
    esReadOnly,
    esNoEditing,
    esAsks,
    esCorrects,
    esHideCursor,
    esRefuses,
    esLimits,
    esClearKey,
    esImmediatePost,
    esImmediateUpdateText,
    esValidateOnEnter,
    esNoAutoSelect,
    esGridMode,
    esAlwaysShowEditor,
    esEnterGoesOn,
    esTabGoesOn,
    esLateEditor,
    esIncSearch,
    esSorted,
    esGrouped,
    esNewItemRow,
    esAppending,
    esMultiSelect,
    esNoQuestion,
    esNavigator,
    esCount
};
const char* NameOf(TEntrySettings setting);

// Where one walk leads, and what is otherwise there than usual.
struct TEntrySetup {
    int Place = epAlone, Kind = 0, OtherKind = 0;
    int Settings = 0; // by their bits

    bool Has(TEntrySettings setting) const { return Settings >> setting & 1; }
    void ApplyTo(TcxCustomEditProperties& editor) const;
    void ApplyTo(TcxCustomGridTableView& view) const;
    QString Told() const;
};
