#include "Dialogs.h"
#include "FileNames.h"
#include "Icons.h"
#include "Metafile.h"
#include "PictureClipboard.h"
#include "ResourceStrings.h"
#include "cxCommandGlyphs.h"
#include "cxImage.h"

// The clipboard

void TcxCustomImage::ClearValue() {
    if (RequestEditing())
        Picture_->Assign(nullptr);
}

void TcxCustomImage::CopySelection() {
    CopyPicture(*Picture_);
}

void TcxCustomImage::CutSelection() {
    CopySelection();
    ClearValue();
}

bool TcxCustomImage::CanPasteFromClipboard() const {
    const TClipboardContent content = Desktop().Clipboard();
    const ClassOf<TGraphic> wanted = Properties()->GraphicClass();
    if (!wanted)
        return !content.Picture.isEmpty();
    if (wanted == ClassOf<TGraphic>::Of<TIcon>())
        return false;
    if (wanted == ClassOf<TGraphic>::Of<TMetafile>())
        return content.Picture.startsWith(wanted.Name().toLatin1() + '\0');
    return !content.Image.isNull();
}

void TcxCustomImage::PasteSelection() {
    if (!CanPasteFromClipboard() || !RequestEditing())
        return;
    const Owned<TPicture> pasted = NewOwned<TPicture>();
    if (PastePicture(*pasted))
        TakeNewPicture(*pasted);
}

// Values hold pictures of one class: any other could not be read back, so it is converted.
void TcxCustomImage::TakeNewPicture(TPicture& picture) {
    ConvertPicture(picture, Properties()->StoredGraphicClass());
    SetPicture(&picture);
}

// Files

void TcxCustomImage::LoadWithDialog() {
    if (!EditingAllowed())
        return;
    const Owned<TOpenPictureDialog> dialog = NewOwned<TOpenPictureDialog>(nullptr);
    const ClassOf<TGraphic> wanted = Properties()->GraphicClass();
    dialog->Filter = !Properties()->CustomFilter.isEmpty() ? Properties()->CustomFilter
                     : wanted                              ? GraphicFilter(wanted)
                                                           : GraphicFilter();
    if (!RunDialog(*dialog) || !RequestEditing())
        return;
    const Owned<TPicture> loaded = NewOwned<TPicture>();
    loaded->LoadFromFile(dialog->FileName);
    TakeNewPicture(*loaded);
}

void TcxCustomImage::SaveWithDialog() {
    if (Picture()->Empty())
        return;
    const ClassOf<TGraphic> kind = ClassOf<TGraphic>::Of(Picture()->Graphic());
    const Owned<TSavePictureDialog> dialog = NewOwned<TSavePictureDialog>(nullptr);
    dialog->Filter = Properties()->CustomFilter.isEmpty() ? GraphicFilter(kind) : Properties()->CustomFilter;
    dialog->DefaultExt = GraphicExtension(kind);
    dialog->Options |= ofOverwritePrompt;
    const Owned<TPicture> saved = NewOwned<TPicture>();
    saved->Assign(Picture());
    if (!RunDialog(*dialog))
        return;
    if (const auto named = GraphicClassFor(ExtractFileExt(dialog->FileName).mid(1)))
        ConvertPicture(*saved, named);
    saved->SaveToFile(dialog->FileName);
}

// Commands

void TcxCustomImage::RunCommand(TcxPopupMenuItem command) {
    KeepDrawingForEscape();
    AsUserChange([&] {
        switch (command) {
        case pmiCut:
            return CutSelection();
        case pmiCopy:
            return CopySelection();
        case pmiPaste:
            return PasteSelection();
        case pmiDelete:
            return ClearValue();
        case pmiLoad:
            return LoadWithDialog();
        case pmiSave:
            return SaveWithDialog();
        case pmiCustom:
            return FireCustomClick();
        }
    });
}

bool TcxCustomImage::IsCommandPossible(TcxPopupMenuItem command) const {
    const bool hasPicture = !Picture()->Empty();
    const bool copies = hasPicture && Properties()->GraphicClass() != ClassOf<TGraphic>::Of<TIcon>();
    switch (command) {
    case pmiCut:
        return copies && EditingAllowed();
    case pmiCopy:
        return copies;
    case pmiPaste:
        return EditingAllowed() && CanPasteFromClipboard();
    case pmiDelete:
        return hasPicture && EditingAllowed();
    case pmiLoad:
        return EditingAllowed();
    case pmiSave:
        return hasPicture;
    case pmiCustom:
        return true;
    }
    return false;
}

void TcxCustomImage::HandleKeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxCustomEdit::HandleKeyDown(key, shift);
    if (guard.Fired())
        return;
    const auto run = [&](TcxPopupMenuItem command) {
        key = 0;
        RunCommand(command);
    };
    if (key == VK_INSERT && shift.testFlag(ssShift))
        run(pmiPaste);
    else if (key == VK_INSERT && shift.testFlag(ssCtrl))
        run(pmiCopy);
    else if (key == VK_DELETE && shift.testFlag(ssShift))
        run(pmiCut);
}

void TcxCustomImage::HandleKeyPress(QChar& key) {
    constexpr QChar copy(3), paste(22), cut(24);
    const DestroyGuard guard(this);
    TcxCustomEdit::HandleKeyPress(key);
    if (guard.Fired())
        return;
    if (key == copy)
        RunCommand(pmiCopy);
    else if (key == paste)
        RunCommand(pmiPaste);
    else if (key == cut)
        RunCommand(pmiCut);
}

// The menu

namespace {

struct TCommandItem {
    TcxPopupMenuItem Command;
    TcxResourceString Caption;
};
constexpr TCommandItem CommandItems[] = {
    // as their pictures are ordered
    {pmiCut, {u"Cu&t"}},       {pmiCopy, {u"&Copy"}},    {pmiPaste, {u"&Paste"}},
    {pmiDelete, {u"&Delete"}}, {pmiLoad, {u"&Load..."}}, {pmiSave, {u"Save &As..."}},
};

TMenuItem* AddItem(TPopupMenu& menu, const QString& caption) {
    auto* item = New<TMenuItem>(&menu);
    item->SetCaption(caption);
    menu.Items()->Add(item);
    return item;
}

} // namespace

void TcxCustomImage::FillMenu() {
    Menu_ = NewOwned<TPopupMenu>(nullptr);
    Menu_->PopupComponent = this;
    Menu_->SetImages(&CommandGlyphs());
    const TcxPopupMenuLayout& layout = *Properties()->PopupMenuLayout();
    const auto add = [&](TcxPopupMenuItem command, const QString& caption) {
        const bool beginsGroup = command == pmiCustom || command == pmiLoad ||
                                 (command == pmiSave && !layout.MenuItems.testFlag(pmiLoad));
        if (beginsGroup && !Menu_->Items()->Items().empty())
            AddItem(*Menu_, QStringLiteral("-"));
        TMenuItem* item = AddItem(*Menu_, caption);
        item->SetEnabled(IsCommandPossible(command));
        item->OnClick = [this, command](QObject*) { RunCommand(command); };
        return item;
    };
    for (const TCommandItem& item : CommandItems)
        if (layout.MenuItems.testFlag(item.Command))
            add(item.Command, ResolveResourceString(item.Caption))->SetImageIndex(int(&item - CommandItems));
    if (layout.MenuItems.testFlag(pmiCustom))
        add(pmiCustom, layout.CustomMenuItemCaption)->SetBitmap(layout.CustomMenuItemGlyph());
}

void TcxCustomImage::DoContextPopup(TPoint point, bool& handled) {
    if (PopupMenu() || !Properties()->PopupMenuLayout()->MenuItems)
        return TcxCustomEdit::DoContextPopup(point, handled);
    handled = true;
    const bool fromKeyboard = point == TPoint{-1, -1};
    const TPoint place = ClientToScreen(fromKeyboard ? TPoint{10, 10} : point);
    FillMenu();
    Menu_->Popup(place.X, place.Y);
}
