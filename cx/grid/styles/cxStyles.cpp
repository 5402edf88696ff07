#include "cxStyles.h"

#include "FormText.h"

using namespace cxStyles;

// In a repository

TcxStyleRepository* TcxStyleRepositoryItem::Repository() const {
    return Repository_;
}

void TcxStyleRepositoryItem::SetRepository(TcxStyleRepository* repository) {
    if (repository == Repository_)
        return;
    if (Repository_)
        std::erase(Repository_->Items_, this);
    Repository_ = repository;
    if (repository)
        repository->Items_.push_back(this);
}

TComponent* TcxStyleRepositoryItem::GetParentComponent() const {
    return Repository_;
}

void TcxStyleRepositoryItem::SetParentComponent(TComponent* parent) {
    auto* repository = qobject_cast<TcxStyleRepository*>(parent);
    if (parent && !repository && !IsLoading()) // a form's text may have it beside the repository
        throw EInvalidOperation(ResolveResourceString(QStringLiteral("Invalid class typecast")));
    SetRepository(repository);
}

void TcxStyleRepositoryItem::Destroy() {
    SetRepository(nullptr);
    TcxComponent::Destroy();
}

void TcxStyleRepository::GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const {
    const auto visitOwned = [&](const auto& items) {
        for (TComponent* item : items)
            if (item->Owner() == root)
                visit(item);
    };
    visitOwned(Styles());
    visitOwned(StyleSheets());
}

void TcxStyleRepository::Destroy() {
    FreeAll(Items_);
    TComponent::Destroy();
}

// One style

void TcxCustomStyle::SignalUsers() {
    Users_.Tell([this](TcxCustomStyles& user) {
        for (const int index : user.SlotsOf(this))
            user.NotifyStyleChange(index);
    });
}

void TcxCustomStyle::Destroy() {
    Users_.Tell([this](TcxCustomStyles& user) {
        for (const int index : user.SlotsOf(this))
            user.PutOwnStyle(index, nullptr);
    });
    TcxStyleRepositoryItem::Destroy();
}

void TcxStyle::Create(TComponent* owner) {
    Bitmap_ = NewOwned<TBitmap>();
    Bitmap_->OnChange = [this](QObject*) { PartChanged(svBitmap, !Bitmap_->Empty()); };
    Font_ = NewOwned<TFont>();
    Font_->OnChange = [this](QObject*) { PartChanged(cxStyles::svFont, true); };
    TcxCustomStyle::Create(owner);
}

void TcxStyle::Assign(const TPersistent* source) {
    const auto* style = qobject_cast<const TcxStyle*>(source);
    if (!style)
        return TcxCustomStyle::Assign(source);
    SetBitmap(style->Bitmap());
    SetColor(style->Color());
    SetFont(style->Font());
    SetTextColor(style->TextColor());
    SetAssignedValues(style->AssignedValues());
}

bool TcxStyle::StoresProperty(const QByteArray& name) const {
    if (name == "Color")
        return AssignedValues_ & cxStyles::svColor;
    if (name == "Bitmap")
        return AssignedValues_ & svBitmap;
    if (name == "Font")
        return AssignedValues_ & cxStyles::svFont;
    if (name == "TextColor")
        return AssignedValues_ & svTextColor;
    return TcxCustomStyle::StoresProperty(name);
}

void TcxStyle::SetAssignedValues(TcxStyleValues values) {
    if (std::exchange(AssignedValues_, values) != values)
        SignalUsers();
}

void TcxStyle::PutColor(TcxStyleValue value, TColor& field, TColor color) {
    if (std::exchange(field, color) != color)
        PartChanged(value, color != clDefault);
}

void TcxStyle::PartChanged(TcxStyleValue value, bool assigned) {
    AssignedValues_.setFlag(value, assigned);
    SignalUsers();
}

void TcxStyle::ResetValues() {
    Bitmap_->Assign(nullptr);
    Color_ = TextColor_ = clDefault;
    AssignedValues_ = {};
    SignalUsers();
}

// Slots

TcxCustomStyle* TcxCustomStyles::OwnStyle(int index) const {
    const auto found = Slots_.find(index);
    return found == Slots_.end() ? nullptr : found->second;
}

TcxCustomStyle* TcxCustomStyles::GetStyle(int index) const {
    if (TcxCustomStyle* own = OwnStyle(index))
        return own;
    const auto* owner = qobject_cast<const TComponent*>(Owner());
    const bool isWritten = owner && owner->ComponentState().testFlag(csWriting); // without the sheet's
    return StyleSheet_ && !isWritten ? StyleSheet_->Styles_->GetStyle(index) : nullptr;
}

void TcxCustomStyles::SetStyle(int index, TcxCustomStyle* style) {
    if (GetStyle(index) != style)
        PutOwnStyle(index, style);
}

void TcxCustomStyles::PutOwnStyle(int index, TcxCustomStyle* style) {
    TcxCustomStyle* old = OwnStyle(index);
    if (old == style)
        return;
    if (style) {
        Slots_[index] = style;
        style->Users_.Add(this);
    } else {
        Slots_.erase(index);
    }
    if (old && SlotsOf(old).empty()) // it may be in another slot too
        old->Users_.Remove(this);
    NotifyStyleChange(index);
}

std::vector<int> TcxCustomStyles::SlotsOf(const TcxCustomStyle* style) const {
    std::vector<int> indexes;
    for (const auto& [index, held] : Slots_)
        if (held == style)
            indexes.push_back(index);
    return indexes;
}

void TcxCustomStyles::NotifyStyleChange(int index) {
    StyleChanged(index);
    if (OwnerSheet_)
        OwnerSheet_->Users_.Tell([index](TcxCustomStyles& user) { user.NotifyStyleChange(index); });
}

void TcxCustomStyles::Assign(const TPersistent* source) {
    const auto* styles = qobject_cast<const TcxCustomStyles*>(source);
    if (!styles)
        return TcxInterfacedPersistent::Assign(source);
    SetStyleSheet(styles->StyleSheet());
}

void TcxCustomStyles::Destroy() {
    for (const auto& [index, style] : Slots_)
        style->Users_.Remove(this);
    Slots_.clear();
    if (StyleSheet_)
        StyleSheet_->Users_.Remove(this);
    StyleSheet_ = nullptr;
    TcxInterfacedPersistent::Destroy();
}

// Sheets

bool TcxCustomStyles::CanUseStyleSheet(const TcxCustomStyleSheet* sheet) const {
    if (sheet && sheet->Styles_->metaObject() != metaObject())
        return false;
    for (; sheet; sheet = sheet->Styles_->StyleSheet_)
        if (sheet == OwnerSheet_)
            return false;
    return true;
}

void TcxCustomStyles::SetStyleSheet(TcxCustomStyleSheet* sheet) {
    if (sheet == StyleSheet_ || !CanUseStyleSheet(sheet))
        return;
    std::set<int> changed = SlotsOfSheets();
    if (StyleSheet_)
        StyleSheet_->Users_.Remove(this);
    StyleSheet_ = sheet;
    if (sheet)
        sheet->Users_.Add(this);
    changed.merge(SlotsOfSheets());
    for (const int index : changed)
        NotifyStyleChange(index);
}

std::set<int> TcxCustomStyles::SlotsOfSheets() const {
    std::set<int> indexes;
    for (const TcxCustomStyleSheet* sheet = StyleSheet_; sheet; sheet = sheet->Styles_->StyleSheet_)
        for (const auto& [index, style] : sheet->Styles_->Slots_)
            indexes.insert(index);
    return indexes;
}

void TcxCustomStyleSheet::Create(TComponent* owner) {
    TcxStyleRepositoryItem::Create(owner);
    BuiltIn_ = owner && owner->IsDesigning();
    Styles_ = MakeStyles();
    Styles_->OwnerSheet_ = this;
}

void TcxCustomStyleSheet::Assign(const TPersistent* source) {
    const auto* sheet = qobject_cast<const TcxCustomStyleSheet*>(source);
    if (!sheet)
        return TcxStyleRepositoryItem::Assign(source);
    SetCaption(sheet->Caption());
    AssignStylesObject(sheet->StylesObject());
}

bool TcxCustomStyleSheet::StoresProperty(const QByteArray& name) const {
    return name == "Caption" ? !Caption_.isEmpty() : TcxStyleRepositoryItem::StoresProperty(name);
}

void TcxCustomStyleSheet::DefineProperties(TFormFiler& filer) {
    TcxStyleRepositoryItem::DefineProperties(filer);
    filer.DefineProperty(
        QStringLiteral("BuiltIn"), [this](const TFormValue& value) { BuiltIn_ = value.Text == "True"; },
        [this] { return TFormValue{.Text = BuiltIn_ ? QStringLiteral("True") : QStringLiteral("False")}; },
        /*hasData*/ true);
}

void TcxCustomStyleSheet::SetCaption(const QString& caption) {
    Caption_ = caption.compare(Name(), Qt::CaseInsensitive) == 0 ? QString() : caption;
}

void TcxCustomStyleSheet::Destroy() {
    Users_.Tell([](TcxCustomStyles& user) { user.SetStyleSheet(nullptr); });
    Styles_.reset();
    TcxStyleRepositoryItem::Destroy();
}

// Attributes

namespace {

void FillFrom(TcxViewParams& params, const TcxViewParams& source) {
    if (params.Color == clDefault)
        params.Color = source.Color;
    if (!params.Font)
        params.Font = source.Font;
    if (params.TextColor == clDefault)
        params.TextColor = source.TextColor;
}

TcxViewParams AssignedBy(const TcxStyle* style) {
    TcxViewParams params;
    if (HasStyleValue(style, cxStyles::svColor))
        params.Color = style->Color();
    if (HasStyleValue(style, cxStyles::svFont))
        params.Font = style->Font();
    if (HasStyleValue(style, svTextColor))
        params.TextColor = style->TextColor();
    return params;
}

} // namespace

TcxViewParams TcxStyles::GatherStyleAttributes(int index, const TcxStyle* style,
                                               const TcxStyleSubject* subject) const {
    const QPointer<const TcxStyle> given = style;
    const auto assigned = [&] {
        TcxViewParams params = AssignedBy(given);
        FillFrom(params, AssignedBy(StyleAtIndex(index)));
        return params;
    };
    TcxViewParams params = assigned();
    if (params.Color != clDefault && params.Font && params.TextColor != clDefault)
        return params;
    const DestroyGuard guard(this);
    const TcxViewParams defaults = DefaultAttributes(index, subject);
    if (guard.Fired())
        return defaults;
    params = assigned(); // the defaults may have asked handlers, which free styles
    FillFrom(params, defaults);
    return params;
}

const TBitmap* TcxStyles::GetStyleBitmap(int index) const {
    const TcxStyle* style = StyleAtIndex(index);
    return HasStyleValue(style, svBitmap) && !style->Bitmap()->Empty() ? style->Bitmap() : nullptr;
}

TcxViewParams TcxStyles::DefaultAttributes(int, const TcxStyleSubject*) const {
    return {};
}
