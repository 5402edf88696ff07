#include "cxBlobEditProperties.h"

#include "cxBlobEdit.h"

void TcxCustomBlobEditProperties::Create(TPersistent* owner) {
    TcxCustomPopupEditProperties::Create(owner);
    ImmediatePopup = true;
    SetPopupMinWidth(160);
    SetPopupMinHeight(140);
}

void TcxCustomBlobEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomPopupEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomBlobEditProperties*>(&source);
    if (!other)
        return;
    AlwaysSaveData = other->AlwaysSaveData;
    BlobEditKind_ = other->BlobEditKind_;
    BlobPaintStyle_ = other->BlobPaintStyle_;
    MemoAutoReplace = other->MemoAutoReplace;
    MemoCharCase = other->MemoCharCase;
    MemoMaxLength = other->MemoMaxLength;
    MemoOEMConvert = other->MemoOEMConvert;
    MemoScrollBars = other->MemoScrollBars;
    MemoWantReturns = other->MemoWantReturns;
    MemoWantTabs = other->MemoWantTabs;
    MemoWordWrap = other->MemoWordWrap;
    PictureAutoSize = other->PictureAutoSize;
    PictureFilter = other->PictureFilter;
    PictureGraphicClass_ = other->PictureGraphicClass_;
    PictureTransparency = other->PictureTransparency;
    ShowExPopupItems = other->ShowExPopupItems;
    ShowPicturePopup = other->ShowPicturePopup;
    OnAssignPicture = other->OnAssignPicture;
}

// Forms

std::optional<bool> TcxCustomBlobEditProperties::IsPropertySet(const QByteArray& name) const {
    return name == "BlobEditKind" ? BlobEditKind_ != bekAuto
                                  : TcxCustomPopupEditProperties::IsPropertySet(name);
}

bool TcxCustomBlobEditProperties::StoresProperty(const QByteArray& name) const {
    if (name == "PictureGraphicClassName")
        return bool(PictureGraphicClass());
    return TcxCustomPopupEditProperties::StoresProperty(name);
}

void TcxCustomBlobEditProperties::DefineProperties(TFormFiler& filer) {
    TcxCustomPopupEditProperties::DefineProperties(filer);
    PictureGraphicClass_.DefineEmptyName(filer, QStringLiteral("IsPictureGraphicClassNameEmpty"),
                                         [this] { SetPictureGraphicClass({}); });
}

void TcxCustomBlobEditProperties::SetPictureGraphicClassName(const QString& name) {
    if (PictureGraphicClass_.SetName(name))
        NotifyChanged();
}

// The kind. While the data decides, it is asked each time, as a closed dataset doesn't know it yet.

TcxBlobEditKind TcxCustomBlobEditProperties::BlobEditKind() const {
    if (BlobEditKind_ != bekAuto)
        return BlobEditKind_;
    switch (DefaultValuesProvider() ? DefaultValuesProvider()->DefaultBlobKind() : bkNone) {
    case bkNone:
        return bekBlob;
    case bkGraphic:
        return bekPict;
    case bkMemo:
        return bekMemo;
    case bkOle:
        return bekOle;
    }
    return bekBlob;
}

void TcxCustomBlobEditProperties::SetBlobEditKind(TcxBlobEditKind kind) {
    if (std::exchange(BlobEditKind_, kind) == kind)
        return;
    BeginChangeBatch();
    if (Buttons()->Count() > 0)
        Buttons()->ButtonByIndex(0)->SetKind(HasPopupEditor() ? bkDown : bkEllipsis);
    EndChangeBatch();
}

TcxEditButtonKind TcxCustomBlobEditProperties::ButtonKindToShow(const TcxEditButton& button) const {
    const bool followsData = BlobEditKind_ == bekAuto && button.Index() == 0 && button.Kind() != bkGlyph;
    return !followsData ? button.Kind() : HasPopupEditor() ? bkDown : bkEllipsis;
}

bool TcxCustomBlobEditProperties::UsesTextForState(bool) const {
    return BlobEditKind() == bekMemo && !(DefaultValuesProvider() && DefaultValuesProvider()->DataIsBlob());
}

// Texts

static QString FirstLetters(const QString& text) {
    constexpr int most = 80;
    const auto isBlank = [](QChar character) { return character <= ' '; };
    const auto start = std::ranges::find_if_not(text, isBlank);
    QString shown = CutText(text.mid(start - text.begin()), most);
    std::ranges::replace_if(shown, isBlank, QChar(' '));
    return shown;
}

QString TcxCustomBlobEditProperties::LineText(const TVariant& value) const {
    const TcxBlobEditKind kind = BlobEditKind();
    if (BlobPaintStyle_ == bpsText && kind == bekMemo && VarIsStr(value))
        return FirstLetters(value.ToText());
    if (BlobPaintStyle_ != bpsDefault || !HasPopupEditor())
        return {};
    static constexpr TcxResourceString memo{u"(MEMO)"}, picture{u"(PICTURE)"}, noMemo{u"(memo)"},
        noPicture{u"(picture)"};
    const bool isNull = VarIsNull(value);
    return ResolveResourceString(kind == bekMemo ? (isNull ? noMemo : memo) : isNull ? noPicture : picture);
}

QString TcxCustomBlobEditProperties::DisplayTextOf(const TVariant& editValue, bool fullText) const {
    static constexpr TcxResourceString picture{u"(PICTURE)"}, ole{u"OLE"}, blob{u"BLOB"};
    if (VarIsNull(editValue))
        return {};
    switch (BlobEditKind()) {
    case bekMemo:
        return fullText && VarIsStr(editValue) ? editValue.ToText() : LineText(editValue);
    case bekPict:
        return ResolveResourceString(picture);
    case bekOle:
        return ResolveResourceString(ole);
    case bekBlob:
        return ResolveResourceString(blob);
    case bekAuto:
        break;
    }
    return {};
}

// What drops down

void TcxCustomBlobEditProperties::ConfigureMemo(TcxMemoProperties& memo) const {
    memo.BeginChangeBatch();
    memo.SetCharCase(MemoCharCase);
    memo.SetMaxLength(MemoMaxLength);
    memo.OEMConvert = MemoOEMConvert;
    memo.SetScrollBars(MemoScrollBars);
    memo.SetWantReturns(MemoWantReturns);
    memo.SetWantTabs(MemoWantTabs);
    memo.SetWordWrap(MemoWordWrap);
    memo.SetReadOnly(ReadOnly());
    memo.EndChangeBatch();
}

void TcxCustomBlobEditProperties::ConfigureImage(TcxImageProperties& image) const {
    image.BeginChangeBatch();
    image.SetShowFocusRect(false);
    image.SetStretch(true);
    image.CustomFilter = PictureFilter;
    image.SetGraphicClass(PictureGraphicClass());
    image.SetGraphicTransparency(PictureTransparency);
    TcxPopupMenuItems& menu = image.PopupMenuLayout()->MenuItems;
    menu = TcxPopupMenuLayout().MenuItems;
    if (!ShowPicturePopup)
        menu = {};
    else if (!ShowExPopupItems)
        menu &= ~(pmiLoad | pmiSave);
    image.SetReadOnly(ReadOnly());
    image.EndChangeBatch();
}

ClassOf<TcxCustomEdit> TcxCustomBlobEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCustomBlobEdit>();
}
