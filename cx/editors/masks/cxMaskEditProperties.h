#pragma once

#include "cxMaskEditModes.h"
#include "cxTextEditProperties.h"

namespace cxMaskEdits {
Q_NAMESPACE

enum TcxEditMaskKind {
    emkStandard,  // fixed positions
    emkRegExpr,   // a regular expression
    emkRegExprEx, // the same, and each character that is the only one possible comes by itself
};
Q_ENUM_NS(TcxEditMaskKind)
} // namespace cxMaskEdits
using namespace cxMaskEdits;

// The settings of editors whose text an input mask may describe. A blank mask is none: then they are plain
// text editors.
class TcxCustomMaskEditProperties : public TcxCustomTextEditProperties {
    Q_OBJECT
    Q_PROPERTY(bool AlwaysShowBlanksAndLiterals READ AlwaysShowBlanksAndLiterals WRITE
                   SetAlwaysShowBlanksAndLiterals)
    Q_PROPERTY(bool CaseInsensitive READ CaseInsensitive WRITE SetCaseInsensitive)
    Q_PROPERTY(bool IgnoreMaskBlank MEMBER IgnoreMaskBlank)
    Q_PROPERTY(cxMaskEdits::TcxEditMaskKind MaskKind READ MaskKind WRITE SetMaskKind)
    Q_PROPERTY(QString EditMask READ EditMask WRITE SetEditMask)

public:
    using TcxCustomTextEditProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;

    bool AlwaysShowBlanksAndLiterals() const { return AlwaysShowBlanksAndLiterals_; } // also when not editing
    void SetAlwaysShowBlanksAndLiterals(bool show) { Store(AlwaysShowBlanksAndLiterals_, show); }
    bool CaseInsensitive() const; // of regular expressions
    void SetCaseInsensitive(bool caseInsensitive);
    bool IgnoreMaskBlank = false; // what is not complete can be valid
    TcxEditMaskKind MaskKind() const { return MaskKind_; }
    void SetMaskKind(TcxEditMaskKind kind); // a mask of the other language goes, unless both are set at once
    QString EditMask() const;               // the data's, until it is set
    void SetEditMask(const QString& mask);  // EcxMaskEditError when it isn't one; then the old one stays
    bool MaskIsSet() const;
    bool HasPlaces() const { return MaskIsSet() && MaskKind_ == emkStandard; }
    QString EmptyMaskText() const;       // the value of an edit where nothing was typed
    TcxMaskEditCustomMode* Mask() const; // at work, or null; until the next change
    virtual QString MaskedText(const QString& text, bool isEditing) const; // while a mask is set
    bool AlwaysShowsMaskOf(const TVariant& value) const; // also in closed cells, if it fits into the mask
    // Whether what is typed may leave the mask. Then it stands there as it was written, until it is read when
    // the edit is left.
    virtual bool ReadsFreeText() const { return false; }
    virtual std::optional<TcxShownText> Write(const TcxWriting& writing) const; // nothing: it is refused
    int MaxLength() const override { return MaskIsSet() ? 0 : TcxCustomTextEditProperties::MaxLength(); }

    void NotifyChanged() override;
    int FormatSupport() const override { return MaskIsSet() ? fsNone : fsDisplay; }
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsLookupText(const QString& text) const override { // the mask decides instead of the items
        return MaskIsSet() || TcxCustomTextEditProperties::IsLookupText(text);
    }
    bool IsReadFromLeft(const QString& text) const override;
    QString ApplyCase(const QString& text) const override;
    std::optional<int> NumberDecimals() const override {
        return MaskIsSet() ? std::nullopt : TcxCustomTextEditProperties::NumberDecimals();
    }
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    virtual bool IsWhole(const QString&) const { return false; } // a whole date or time, as it was written
    std::optional<TcxShownText> WriteFreely(const TcxWriting& writing) const;
    bool IsFree(const TcxWriting& writing) const; // it goes into a text that the mask doesn't hold

private:
    std::unique_ptr<TcxMaskEditCustomMode> Compile(const QString& mask, TcxEditMaskKind kind) const;

    bool AlwaysShowBlanksAndLiterals_ = false;
    bool CaseInsensitive_ = true;
    TcxEditMaskKind MaskKind_ = emkStandard;
    QString EditMask_;
    bool MaskIsNew_ = false; // set in the change batch that is open
    struct TWorkingMask {
        QString Source;
        std::unique_ptr<TcxMaskEditCustomMode> Mode;
    };
    mutable TWorkingMask Mask_; // made at need
};

class TcxMaskEditProperties : public TcxCustomMaskEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxMaskEditProperties() = default;
};

class EcxMaskEditError : public Exception {
public:
    using Exception::Exception;
};
