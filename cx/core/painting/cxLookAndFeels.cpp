#include "cxLookAndFeels.h"

#include "cxCore.h"
#include "cxLookAndFeelPainters.h"

TcxLookAndFeel* RootLookAndFeel() {
    return TcxCore::Exists() ? TcxCore::Current().RootLookAndFeel.get() : nullptr;
}

// The look of one control

void TcxLookAndFeel::Create(TPersistent* owner) {
    TcxInterfacedPersistent::Create(owner);
    ColorsNotifier_ =
        std::make_unique<TcxSystemPaletteChangedNotifier>(false, [this] { HandleSystemColorsChange(); });
    if (TcxLookAndFeel* master = EffectiveMaster())
        master->AddListener(this);
    Kind_ = ResolveKind();
    NativeStyle_ = ResolveNativeStyle();
}

void TcxLookAndFeel::Destroy() {
    ColorsNotifier_.reset();
    Listeners_.Tell([this](IcxLookAndFeelListener& listener) { listener.MasterDestroying(*this); });
    if (TcxLookAndFeel* master = EffectiveMaster())
        master->RemoveListener(this);
    TcxInterfacedPersistent::Destroy();
}

void TcxLookAndFeel::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxLookAndFeel*>(source);
    if (!other) {
        TcxInterfacedPersistent::Assign(source);
        return;
    }
    Change([&] {
        StoredKind_ = other->StoredKind_;
        StoredNativeStyle_ = other->StoredNativeStyle_;
        AssignedValues_ = other->AssignedValues_;
        Follow(other->EffectiveMaster());
    });
}

std::optional<bool> TcxLookAndFeel::IsPropertySet(const QByteArray& name) const {
    if (name == "Kind")
        return AssignedValues_.testFlag(lfvKind);
    if (name == "NativeStyle")
        return AssignedValues_.testFlag(lfvNativeStyle);
    return TcxInterfacedPersistent::IsPropertySet(name);
}

void TcxLookAndFeel::SetKind(TcxLookAndFeelKind kind) {
    Change([&] {
        AssignedValues_ |= lfvKind;
        StoredKind_ = kind;
    });
}

void TcxLookAndFeel::SetNativeStyle(bool nativeStyle) {
    Change([&] {
        AssignedValues_ |= lfvNativeStyle;
        StoredNativeStyle_ = nativeStyle;
    });
}

void TcxLookAndFeel::SetAssignedValues(TcxLookAndFeelValues values) {
    Change([&] { AssignedValues_ = values; });
}

TcxLookAndFeelKind TcxLookAndFeel::ResolveKind() const {
    if (AssignedValues_.testFlag(lfvKind))
        return StoredKind_;
    const TcxLookAndFeel* master = EffectiveMaster();
    return master ? master->Kind() : lfUltraFlat;
}

bool TcxLookAndFeel::ResolveNativeStyle() const {
    if (AssignedValues_.testFlag(lfvNativeStyle))
        return StoredNativeStyle_;
    const TcxLookAndFeel* master = EffectiveMaster();
    return master && master->NativeStyle();
}

TcxPainter TcxLookAndFeel::ActivePainterClassFor(TdxThemeObjects objects) const {
    if (NativeStyle_ && ThemesUsable(objects))
        return &TcxWinXPLookAndFeelPainter::Instance();
    switch (Kind_) {
    case lfFlat:
        return &TcxFlatLookAndFeelPainter::Instance();
    case lfStandard:
        return &TcxStandardLookAndFeelPainter::Instance();
    case lfUltraFlat:
        break;
    }
    return &TcxUltraFlatLookAndFeelPainter::Instance();
}

// Masters and listeners

TcxLookAndFeel* TcxLookAndFeel::EffectiveMaster() const {
    if (IsRoot_)
        return nullptr;
    return Master_ ? Master_ : ::RootLookAndFeel();
}

void TcxLookAndFeel::AttachMaster(TcxLookAndFeel* master) {
    Change([&] { Follow(master); });
}

void TcxLookAndFeel::Follow(TcxLookAndFeel* master) {
    if (IsRoot_ || master == this || master == EffectiveMaster())
        return;
    if (TcxLookAndFeel* old = EffectiveMaster())
        old->RemoveListener(this);
    Master_ = master;
    if (TcxLookAndFeel* present = EffectiveMaster())
        present->AddListener(this);
}

static bool IsController(const IcxLookAndFeelListener* listener) {
    return dynamic_cast<const TcxLookAndFeelController*>(listener);
}

void TcxLookAndFeel::AddListener(IcxLookAndFeelListener* listener) {
    if (IsRoot_ || !IsController(listener))
        Listeners_.Add(listener);
}

void TcxLookAndFeel::RemoveListener(IcxLookAndFeelListener* listener) {
    if (!Listeners_.Contains(listener))
        return;
    Listeners_.Remove(listener);
    const auto& rest = Listeners_.Listeners();
    if (IsController(listener) && std::none_of(rest.begin(), rest.end(), IsController))
        Reset();
}

void TcxLookAndFeel::MasterChanged(TcxLookAndFeel&, TcxLookAndFeelValues changed) {
    Changed(changed & ~AssignedValues_);
}

void TcxLookAndFeel::MasterDestroying(TcxLookAndFeel&) {
    AttachMaster(nullptr);
}

// Has painters chosen again. Listeners aren't told: each look-and-feel has its own notifier of the colours.
void TcxLookAndFeel::HandleSystemColorsChange() {
    OnChanged(this, lfvNativeStyle);
}

template <class F>
void TcxLookAndFeel::Change(F change) {
    const TcxLookAndFeelKind kind = Kind_;
    const bool nativeStyle = NativeStyle_;
    change();
    TcxLookAndFeelValues changed;
    changed.setFlag(lfvKind, ResolveKind() != kind);
    changed.setFlag(lfvNativeStyle, ResolveNativeStyle() != nativeStyle);
    Changed(changed);
}

void TcxLookAndFeel::Changed(TcxLookAndFeelValues changed) {
    const bool isDestroying = !ColorsNotifier_;
    if (!changed || isDestroying)
        return;
    Kind_ = ResolveKind();
    NativeStyle_ = ResolveNativeStyle();
    WhileAlive(
        this,
        [&] {
            Listeners_.Tell(
                [&](IcxLookAndFeelListener& listener) { listener.MasterChanged(*this, changed); });
        },
        [&] { OnChanged(this, changed); });
}

// The look of all controls

void TcxLookAndFeelController::Create(TComponent* owner) {
    TComponent::Create(owner);
    if (TcxLookAndFeel* root = RootLookAndFeel())
        root->AddListener(this);
}

void TcxLookAndFeelController::Destroy() {
    if (TcxLookAndFeel* root = RootLookAndFeel())
        root->RemoveListener(this);
    TComponent::Destroy();
}

std::optional<bool> TcxLookAndFeelController::IsPropertySet(const QByteArray& name) const {
    const TcxLookAndFeel* root = RootLookAndFeel();
    return root ? root->IsPropertySet(name) : TComponent::IsPropertySet(name);
}

TcxLookAndFeelKind TcxLookAndFeelController::Kind() const {
    const TcxLookAndFeel* root = RootLookAndFeel();
    return root ? root->Kind() : lfUltraFlat;
}

void TcxLookAndFeelController::SetKind(TcxLookAndFeelKind kind) {
    if (TcxLookAndFeel* root = RootLookAndFeel())
        root->SetKind(kind);
}

bool TcxLookAndFeelController::NativeStyle() const {
    const TcxLookAndFeel* root = RootLookAndFeel();
    return root && root->NativeStyle();
}

void TcxLookAndFeelController::SetNativeStyle(bool nativeStyle) {
    if (TcxLookAndFeel* root = RootLookAndFeel())
        root->SetNativeStyle(nativeStyle);
}

// System colours

static TcxSystemPaletteChangedListener* ColorsListener() {
    return TcxCore::Exists() ? TcxCore::Current().Colors.get() : nullptr;
}

TcxSystemPaletteChangedNotifier::TcxSystemPaletteChangedNotifier(bool isPrimary,
                                                                 std::function<void()> onPaletteChanged)
    : OnPaletteChanged(std::move(onPaletteChanged)), IsPrimary_(isPrimary) {
    if (TcxSystemPaletteChangedListener* colors = ColorsListener())
        (IsPrimary_ ? colors->Primary_ : colors->Others_).Add(this);
}

TcxSystemPaletteChangedNotifier::~TcxSystemPaletteChangedNotifier() {
    if (TcxSystemPaletteChangedListener* colors = ColorsListener())
        (IsPrimary_ ? colors->Primary_ : colors->Others_).Remove(this);
}

TcxSystemPaletteChangedListener::TcxSystemPaletteChangedListener() {
    CreateWindow(Window_, {}, *this);
}

TcxSystemPaletteChangedListener::~TcxSystemPaletteChangedListener() {
    DestroyWindow(Window_);
}

void TcxSystemPaletteChangedListener::WndProc(TMessage& message) {
    DefaultWindowProc(Window_, message);
    if (message.Msg != WM_SYSCOLORCHANGE)
        return;
    for (auto* notifiers : {&Primary_, &Others_})
        notifiers->Tell([](TcxSystemPaletteChangedNotifier& notifier) {
            if (notifier.OnPaletteChanged)
                notifier.OnPaletteChanged();
        });
}
