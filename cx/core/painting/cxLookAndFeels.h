#pragma once

#include "cxClasses.h"
#include "dxThemeManager.h"

class TcxCustomLookAndFeelPainter;
class TcxSystemPaletteChangedNotifier;

// A look is chosen by its one instance, and two looks are told apart by their addresses.
using TcxPainter = const TcxCustomLookAndFeelPainter*;

namespace cxLookAndFeels {
Q_NAMESPACE

enum TcxLookAndFeelKind { lfFlat, lfStandard, lfUltraFlat };
Q_ENUM_NS(TcxLookAndFeelKind)

enum TcxLookAndFeelValue { lfvKind = 1, lfvNativeStyle = 2 };
Q_DECLARE_FLAGS(TcxLookAndFeelValues, TcxLookAndFeelValue)
Q_FLAG_NS(TcxLookAndFeelValues)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxLookAndFeelValues)
} // namespace cxLookAndFeels
using namespace cxLookAndFeels;

class TcxLookAndFeel;

// Follows a look-and-feel object.
class IcxLookAndFeelListener {
public:
    virtual void MasterChanged(TcxLookAndFeel& master, TcxLookAndFeelValues changed) = 0;
    virtual void MasterDestroying(TcxLookAndFeel& master) = 0;

protected:
    ~IcxLookAndFeelListener() = default;
};

// How a control looks. What is not set here is taken from the master, in the end from the root.
class TcxLookAndFeel : public TcxInterfacedPersistent, public IcxLookAndFeelListener {
    Q_OBJECT
    Q_PROPERTY(
        cxLookAndFeels::TcxLookAndFeelValues AssignedValues READ AssignedValues WRITE SetAssignedValues)
    Q_PROPERTY(cxLookAndFeels::TcxLookAndFeelKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(bool NativeStyle READ NativeStyle WRITE SetNativeStyle)

public:
    using TChangedEvent = TEvent<TcxLookAndFeel*, TcxLookAndFeelValues>;

    void Create(TPersistent* owner = nullptr) override;
    void Assign(const TPersistent* source) override; // follows the source's master too
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;

    TcxLookAndFeelKind Kind() const { return Kind_; }
    void SetKind(TcxLookAndFeelKind kind);
    bool NativeStyle() const { return NativeStyle_; }
    void SetNativeStyle(bool nativeStyle);
    TcxLookAndFeelValues AssignedValues() const { return AssignedValues_; }
    void SetAssignedValues(TcxLookAndFeelValues values);
    void Reset() { SetAssignedValues({}); }

    // The painter in use. It is the native one only if there are visual styles for all these objects.
    TcxPainter ActivePainterClass() const { return ActivePainterClassFor(0); }
    TcxPainter ActivePainterClassFor(TdxThemeObjects objects) const;

    TcxLookAndFeel* MasterLookAndFeel() const { return Master_; }
    void AttachMaster(TcxLookAndFeel* master); // null: the root
    void AddListener(IcxLookAndFeelListener* listener);
    void RemoveListener(IcxLookAndFeelListener* listener);

    void MasterChanged(TcxLookAndFeel& master, TcxLookAndFeelValues changed) override;
    void MasterDestroying(TcxLookAndFeel& master) override;

    TChangedEvent OnChanged;

protected:
    void Destroy() override;

    virtual TcxLookAndFeelKind ResolveKind() const;
    virtual bool ResolveNativeStyle() const;
    virtual void HandleSystemColorsChange();

private:
    friend class TcxCore;
    friend class TcxLookAndFeelController;

    TcxLookAndFeel* EffectiveMaster() const; // null for the root
    void Follow(TcxLookAndFeel* master);
    void Changed(TcxLookAndFeelValues changed);
    template <class F>
    void Change(F change); // and signals what has changed

    TcxListenerList<IcxLookAndFeelListener> Listeners_;
    TcxLookAndFeel* Master_ = nullptr;
    TcxLookAndFeelKind Kind_ = lfUltraFlat; // in effect
    bool NativeStyle_ = false;
    TcxLookAndFeelKind StoredKind_ = lfUltraFlat; // set here
    bool StoredNativeStyle_ = false;
    TcxLookAndFeelValues AssignedValues_;
    bool IsRoot_ = false;
    std::unique_ptr<TcxSystemPaletteChangedNotifier> ColorsNotifier_;
};

TcxLookAndFeel* RootLookAndFeel(); // null before start-up and after the end

// Sets the look of all controls that have none of their own. When the last controller is freed, the root
// returns to its defaults.
class TcxLookAndFeelController : public TComponent, public IcxLookAndFeelListener {
    Q_OBJECT
    Q_PROPERTY(cxLookAndFeels::TcxLookAndFeelKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(bool NativeStyle READ NativeStyle WRITE SetNativeStyle)

public:
    Q_INVOKABLE TcxLookAndFeelController() = default;
    void Create(TComponent* owner) override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;

    TcxLookAndFeelKind Kind() const;
    void SetKind(TcxLookAndFeelKind kind);
    bool NativeStyle() const;
    void SetNativeStyle(bool nativeStyle);

    void MasterChanged(TcxLookAndFeel&, TcxLookAndFeelValues) override {}
    void MasterDestroying(TcxLookAndFeel&) override {}

protected:
    void Destroy() override;
};

// Calls its event when the system colours have changed. Primary notifiers, whose owners keep pictures, come
// before those whose owners show them.
class TcxSystemPaletteChangedNotifier {
public:
    TcxSystemPaletteChangedNotifier(bool isPrimary, std::function<void()> onPaletteChanged);
    ~TcxSystemPaletteChangedNotifier();
    TcxSystemPaletteChangedNotifier(const TcxSystemPaletteChangedNotifier&) = delete;
    TcxSystemPaletteChangedNotifier& operator=(const TcxSystemPaletteChangedNotifier&) = delete;

    std::function<void()> OnPaletteChanged;

private:
    bool IsPrimary_;
};

// Calls all of these notifiers. One object of the library, see cxCore.h.
class TcxSystemPaletteChangedListener : public IMessageHandler {
public:
    TcxSystemPaletteChangedListener();
    virtual ~TcxSystemPaletteChangedListener();

    void WndProc(TMessage& message) override; // of an own window, for WM_SYSCOLORCHANGE

private:
    friend class TcxSystemPaletteChangedNotifier;

    TcxListenerList<TcxSystemPaletteChangedNotifier> Primary_;
    TcxListenerList<TcxSystemPaletteChangedNotifier> Others_;
    HWND Window_ = NoWindow;
};
