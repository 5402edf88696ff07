#pragma once

#include "cxCheckPainting.h"
#include "cxEditProperties.h"

// The settings of check boxes, and what their three states mean: any values can stand for them.
class TcxCustomCheckBoxProperties : public TcxCustomEditProperties {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Alignment READ HorzAlignment WRITE SetHorzAlignment)
    Q_PROPERTY(bool AllowGrayed MEMBER AllowGrayed)
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption STORED false)
    Q_PROPERTY(QString DisplayChecked MEMBER DisplayChecked)
    Q_PROPERTY(QString DisplayUnchecked MEMBER DisplayUnchecked)
    Q_PROPERTY(QString DisplayGrayed MEMBER DisplayGrayed)
    Q_PROPERTY(bool FullFocusRect READ FullFocusRect WRITE SetFullFocusRect)
    Q_PROPERTY(TBitmap* Glyph READ Glyph WRITE SetGlyph)
    Q_PROPERTY(int GlyphCount READ GlyphCount WRITE SetGlyphCount)
    Q_PROPERTY(bool MultiLine READ MultiLine WRITE SetMultiLine)
    Q_PROPERTY(cxCheckPainting::TcxCheckBoxNullValueShowingStyle NullStyle READ NullStyle WRITE SetNullStyle)
    Q_PROPERTY(TVariant ValueChecked READ ValueChecked WRITE SetValueChecked)
    Q_PROPERTY(TVariant ValueGrayed READ ValueGrayed WRITE SetValueGrayed)
    Q_PROPERTY(TVariant ValueUnchecked READ ValueUnchecked WRITE SetValueUnchecked)

public:
    using TcxCustomEditProperties::Create;
    void Create(TPersistent* owner) override;
    void DefineProperties(TFormFiler& filer) override;

    bool AllowGrayed = false; // the user can choose the grayed state, too
    QString Caption() const;  // unless it is set, that which the check box shows instead
    bool HasCaption() const { return Caption_.has_value(); }
    void SetCaption(const QString& caption) { Store(Caption_, std::optional(caption)); }
    QString DisplayChecked; // for places that show the value as a text
    QString DisplayUnchecked;
    QString DisplayGrayed;
    bool FullFocusRect() const { return FullFocusRect_; } // around all of the room for the caption
    void SetFullFocusRect(bool full) { Store(FullFocusRect_, full); }
    TBitmap* Glyph() const { return Glyph_.get(); } // a strip of marks, see TcxCheckImage
    void SetGlyph(const TBitmap* glyph) { Glyph_->Assign(glyph); }
    int GlyphCount() const { return GlyphCount_; }
    void SetGlyphCount(int count) { Store(GlyphCount_, count); }
    bool MultiLine() const { return MultiLine_; }
    void SetMultiLine(bool multiLine) { Store(MultiLine_, multiLine); }
    TcxCheckBoxNullValueShowingStyle NullStyle() const { return NullStyle_; }
    void SetNullStyle(TcxCheckBoxNullValueShowingStyle style) { Store(NullStyle_, style); }

    // The setters refuse a value that another state has, and Null for all but the grayed state.
    const TVariant& ValueChecked() const { return Values_[cbsChecked]; }
    void SetValueChecked(const TVariant& value) { SetValue(cbsChecked, value); }
    const TVariant& ValueGrayed() const { return Values_[cbsGrayed]; }
    void SetValueGrayed(const TVariant& value) { SetValue(cbsGrayed, value); }
    const TVariant& ValueUnchecked() const { return Values_[cbsUnchecked]; }
    void SetValueUnchecked(const TVariant& value) { SetValue(cbsUnchecked, value); }
    const TVariant& ValueOf(TcxCheckBoxState state) const { return Values_[state]; }
    TcxCheckBoxState StateOf(const TVariant& editValue) const; // grayed for any other value

    bool DetectsValueChange() const override { return true; }
    bool SignalsChangeItself() const override { return true; }
    TcxEditFeatures SupportedFeatures() const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsEditValueValid(const TVariant& editValue, bool isEditing) const override;

    virtual bool AlignsInPlace() const { return false; } // else the mark stands in the middle of a cell

protected:
    void ResetSettings() override;
    void AssignSettings(const TcxCustomEditProperties& source) override; // all but the texts
    void Destroy() override;
    bool HasOnlyHorzAlignment() const override { return true; }

private:
    void SetValue(TcxCheckBoxState state, const TVariant& value);

    std::optional<QString> Caption_;
    bool FullFocusRect_ = false;
    Owned<TBitmap> Glyph_;
    int GlyphCount_ = 6;
    bool MultiLine_ = false;
    TcxCheckBoxNullValueShowingStyle NullStyle_ = nssGrayedChecked;
    std::array<TVariant, 3> Values_{false, true, TVariant::Null()}; // by state
};

class TcxCheckBoxProperties : public TcxCustomCheckBoxProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxCheckBoxProperties() = default;
};
