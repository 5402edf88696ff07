#pragma once

#include "Bitmap.h"
#include "Controls.h"
#include "DocumentPanels.h"
#include "FormControls.h"
#include "ImageObjects.h"
#include "Streams.h"

#include <QStringList>

struct TRightClickParameters;

// The events of the viewer. The sender comes first in each.
enum TProgressStage { psStarting, psRunning, psEnding };

using THotSpotEvent = TEvent<QObject*, const QString&>;             // address
using THotSpotClickEvent = TEvent<QObject*, const QString&, bool&>; // address, handled
using TGetBitmapEvent =
    TEvent<QObject*, const QString&, TBitmap*&, TColor&>; // address, picture, transparent colour
using TGetImageEvent = TEvent<QObject*, const QString&, TMemoryStream*&>;
using TScriptEvent =
    TEvent<QObject*, const QString&, const QString&, const QString&>; // name, language, script
using TFormSubmitEvent = TEvent<QObject*, const QString&, const QString&, const QString&, const QString&,
                                const QStringList&>; // action, target, encoding type, method, "name=value"
using TProgressEvent = TEvent<QObject*, TProgressStage, int>;
using TProcessingEvent = TEvent<QObject*, bool>;
using TIncludeEvent =
    TEvent<QObject*, const QString&, const QStringList&, QString&>; // command, parameters, text
using TSoundEvent = TEvent<QObject*, const QString&, int, bool>;    // address, loops, end it
using TMetaEvent =
    TEvent<QObject*, const QString&, const QString&, const QString&>; // HTTP name, name, content
using TLinkEvent = TEvent<QObject*, const QString&, const QString&, const QString&>; // rel, rev, address
using TMetaRefreshEvent = TEvent<QObject*, int, const QString&>;                     // seconds, address
using TImageClickEvent = TEvent<QObject*, TImageObj*, TMouseButton, TShiftState, int, int>;
using TImageOverEvent = TEvent<QObject*, TImageObj*, TShiftState, int, int>;
using TRightClickEvent = TEvent<QObject*, const TRightClickParameters&>;
using TFileBrowseEvent = TEvent<QObject*, TFormControlObj*, QString&>;
using TObjectEvent = TEvent<QObject*, TFormControlObj*, const QString&>; // the text of ONCLICK or the like
using TPanelCreateEvent = TEvent<QObject*, const QString&, const QString&, const QString&, ThvPanel*>;
using TPanelEvent = TEvent<QObject*, ThvPanel*>;
using TStreamRequestEvent = TEvent<QObject*, const QString&, TMemoryStream*&>;
using TParseEvent = TEvent<QObject*, QString&>;                        // the source, to be changed
using TPagePrinted = TEvent<QObject*, TCanvas*, int, int, int, bool&>; // page, width, height, stop

// What the right button was pressed on.
struct TRightClickParameters {
    QString URL;
    QString Target;
    TImageObj* Image = nullptr;
    TPoint ImagePoint; // within it
    QString ClickWord;
};
