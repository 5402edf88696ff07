#pragma once

#include "Colors.h"
#include "Input.h"

#include <QStringList>

class TBitmap;
class TFontObj;
class TFormControlObj;
class TMemoryStream;
class TUrlTarget;
class TWinControl;
class ThvPanel;

struct TSubmission {
    QString Action;
    QString Target;
    QString EncType;
    QString Method;
    QStringList Results; // "name=value"
};

// What a document asks of the viewer that shows it. A document that nobody shows has a host that does
// nothing.
class IDocumentHost {
public:
    virtual ~IDocumentHost() = default;

    virtual bool HasFailed() const { return false; } // a handler has: nothing more is read

    virtual TWinControl* PaintPanel() { return nullptr; } // the parent of the document's own controls
    virtual TPoint Scroll() { return {}; } // which point of the document the panel's corner shows
    virtual void InvalidateDocument() {}
    virtual void InvalidateArea(const TRect& documentArea) { Q_UNUSED(documentArea) }
    virtual void BackgroundChanged(TColor color) { Q_UNUSED(color) }
    virtual void Progress(int percent) { Q_UNUSED(percent) }
    virtual QString ExpandLinkName(const QString& name) { return name; }
    virtual QString ExpandPictureName(const QString& name) { return ExpandLinkName(name); }

    // The focus and the keys of controls in the document
    virtual void ControlEntered(TFormControlObj& control) { Q_UNUSED(control) }
    virtual void LinkReached(const TFontObj& run) { Q_UNUSED(run) } // by the Tab key
    virtual void FollowLinkLater(const TUrlTarget& link) { Q_UNUSED(link) }
    virtual void DocumentKeyDown(int& key, TShiftState shift) {
        Q_UNUSED(key)
        Q_UNUSED(shift)
    }

    // Pictures. The bitmap becomes the document's; the stream stays the application's. False: there is no
    // handler for such requests.
    virtual bool RequestBitmap(const QString& src, TBitmap*& bitmap, TColor& transparent) {
        Q_UNUSED(src)
        Q_UNUSED(bitmap)
        Q_UNUSED(transparent)
        return false;
    }
    virtual bool RequestImage(const QString& src, TMemoryStream*& stream) {
        Q_UNUSED(src)
        Q_UNUSED(stream)
        return false;
    }

    // Called while the document is read. False: there is no handler.
    virtual bool HandlesIncludes() { return false; }
    virtual QString Include(const QString& command, const QStringList& parameters) {
        Q_UNUSED(command)
        Q_UNUSED(parameters)
        return {};
    }
    virtual bool HandlesScripts() { return false; }
    virtual void Script(const QString& name, const QString& language, const QString& script) {
        Q_UNUSED(name)
        Q_UNUSED(language)
        Q_UNUSED(script)
    }
    virtual void Meta(const QString& httpEquiv, const QString& name, const QString& content) {
        Q_UNUSED(httpEquiv)
        Q_UNUSED(name)
        Q_UNUSED(content)
    }
    virtual void Link(const QString& rel, const QString& rev, const QString& href) {
        Q_UNUSED(rel)
        Q_UNUSED(rev)
        Q_UNUSED(href)
    }
    virtual void Sound(const QString& src, int loop) {
        Q_UNUSED(src)
        Q_UNUSED(loop)
    }
    // An exception says that there is no such style sheet.
    virtual bool RequestStyleSheet(const QString& href, TMemoryStream*& stream) {
        Q_UNUSED(href)
        Q_UNUSED(stream)
        return false;
    }

    // Forms and panels. `text` is the element's ONCLICK, ONFOCUS, ONBLUR or ONCHANGE.
    virtual bool TakesSubmissions() { return false; }
    virtual void Submit(TSubmission submission) { Q_UNUSED(submission) }
    virtual void ObjectClick(TFormControlObj& control, const QString& text) {
        Q_UNUSED(control)
        Q_UNUSED(text)
    }
    virtual void ObjectFocus(TFormControlObj& control, const QString& text) {
        Q_UNUSED(control)
        Q_UNUSED(text)
    }
    virtual void ObjectBlur(TFormControlObj& control, const QString& text) {
        Q_UNUSED(control)
        Q_UNUSED(text)
    }
    virtual void ObjectChange(TFormControlObj& control, const QString& text) {
        Q_UNUSED(control)
        Q_UNUSED(text)
    }
    virtual void FileBrowse(TFormControlObj& control, QString& fileName) {
        Q_UNUSED(control)
        Q_UNUSED(fileName)
    }
    virtual void PanelCreate(const QString& name, const QString& type, const QString& src, ThvPanel& panel) {
        Q_UNUSED(name)
        Q_UNUSED(type)
        Q_UNUSED(src)
        Q_UNUSED(panel)
    }
    virtual void PanelDestroy(ThvPanel& panel) { Q_UNUSED(panel) }
};
