#pragma once

#include "cxGridTableItem.h"
#include "cxGridTableViewStyles.h"

class TcxGridTableView;

using TcxGridColumnCustomDrawHeaderEvent =
    TEvent<TcxGridTableView*, TcxCanvas&, const TcxCustomGridCellViewInfo&, bool& /*done*/>;
using TcxGridColumnUserFilteringEvent = TEvent<TcxGridColumn*, const TVariant&, const QString&>;

class TcxGridColumnOptions : public TcxCustomGridTableItemOptions {
    Q_OBJECT
    Q_PROPERTY(bool Grouping MEMBER Grouping)
    Q_PROPERTY(bool HorzSizing READ HorzSizing WRITE SetHorzSizing)
    Q_PROPERTY(bool Moving MEMBER Moving)
    Q_PROPERTY(bool Sorting MEMBER Sorting)

public:
    void Assign(const TPersistent* source) override;

    bool HorzSizing() const { return HorzSizing_; }
    void SetHorzSizing(bool allowed);

private:
    bool HorzSizing_ = true;
};

// An item of a table: a header with cells below it.
class TcxGridColumn : public TcxCustomGridTableItem {
    Q_OBJECT
    Q_PROPERTY(
        ControlTypes::TAlignment FooterAlignmentHorz READ FooterAlignmentHorz WRITE SetFooterAlignmentHorz)
    Q_PROPERTY(
        ControlTypes::TAlignment HeaderAlignmentHorz READ HeaderAlignmentHorz WRITE SetHeaderAlignmentHorz)
    Q_PROPERTY(cxGraphics::TcxAlignmentVert HeaderAlignmentVert READ HeaderAlignmentVert WRITE
                   SetHeaderAlignmentVert)
    Q_PROPERTY(TBitmap* HeaderGlyph READ HeaderGlyph WRITE SetHeaderGlyph)
    Q_PROPERTY(ControlTypes::TAlignment HeaderGlyphAlignmentHorz READ HeaderGlyphAlignmentHorz WRITE
                   SetHeaderGlyphAlignmentHorz)
    Q_PROPERTY(cxGraphics::TcxAlignmentVert HeaderGlyphAlignmentVert READ HeaderGlyphAlignmentVert WRITE
                   SetHeaderGlyphAlignmentVert)
    Q_PROPERTY(bool Hidden READ Hidden WRITE SetHidden)
    Q_PROPERTY(TcxGridColumnOptions* Options READ Options WRITE SetOptions)
    Q_PROPERTY(TcxGridColumnStyles* Styles READ Styles WRITE SetStyles)
    Q_PROPERTY(int MinWidth READ AssignedMinWidth WRITE SetMinWidth)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(DataTypes::TcxDataSortOrder SortOrder READ SortOrder WRITE SetSortOrder)
    Q_PROPERTY(int GroupIndex READ GroupIndex WRITE RestoreGroupIndex)
    Q_PROPERTY(TcxGridColumnCustomDrawHeaderEvent OnCustomDrawFooterCell MEMBER OnCustomDrawFooterCell)
    Q_PROPERTY(TcxGridColumnCustomDrawHeaderEvent OnCustomDrawHeader MEMBER OnCustomDrawHeader)
    Q_PROPERTY(TcxGridGetFilterDisplayTextEvent OnGetFilterDisplayText MEMBER OnGetFilterDisplayText)
    Q_PROPERTY(TcxGridGetFilterValuesEvent OnGetFilterValues MEMBER OnGetFilterValues)
    Q_PROPERTY(TNotifyEvent OnHeaderClick MEMBER OnHeaderClick)
    Q_PROPERTY(TcxGridColumnUserFilteringEvent OnUserFiltering MEMBER OnUserFiltering)

public:
    Q_INVOKABLE TcxGridColumn() = default;
    void Create(TComponent* owner) override;
    void Assign(const TPersistent* source) override;
    bool StoresProperty(const QByteArray& name) const override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;

    TcxGridTableView* GridView() const;
    TcxGridColumnOptions* Options() const {
        return static_cast<TcxGridColumnOptions*>(TcxCustomGridTableItem::Options());
    }
    TcxGridColumnStyles* Styles() const {
        return static_cast<TcxGridColumnStyles*>(TcxCustomGridTableItem::Styles());
    }

    TAlignment FooterAlignmentHorz() const; // the data's, until it is set
    void SetFooterAlignmentHorz(TAlignment alignment);
    TBitmap* HeaderGlyph() const { return HeaderGlyph_.get(); }
    void SetHeaderGlyph(const TBitmap* glyph) { HeaderGlyph_->Assign(glyph); }
    TAlignment HeaderGlyphAlignmentHorz() const { return HeaderGlyphAlignmentHorz_; }
    void SetHeaderGlyphAlignmentHorz(TAlignment alignment);
    TcxAlignmentVert HeaderGlyphAlignmentVert() const { return HeaderGlyphAlignmentVert_; }
    void SetHeaderGlyphAlignmentVert(TcxAlignmentVert alignment);

    bool IsPreview() const; // its text stands across the rows, so it has no cells
    bool Visible() const override { return TcxCustomGridTableItem::Visible() && !IsPreview(); }
    bool Hidden() const { return Hidden_ || IsPreview(); } // the customization form doesn't offer it
    void SetHidden(bool hidden);

    void SetWidthWhileSizing(int width) override;
    int ComputeBestFitWidth() override;

    bool FilteringAllowed(bool byButton) const override;
    bool FilterButtonAllowed() const override;
    bool SizingAllowed() const override;
    virtual bool VertSizingAllowed() const { return false; }
    virtual int LineCount() const { return 1; }    // of its cells
    virtual bool HasPlace() const { return true; } // false: it isn't seen until the user puts it somewhere

    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;

    TcxGridColumnCustomDrawHeaderEvent OnCustomDrawFooterCell, OnCustomDrawHeader;
    TNotifyEvent OnHeaderClick;
    TcxGridColumnUserFilteringEvent OnUserFiltering;

protected:
    void BeforeDestruction() override;
    Owned<TcxCustomGridTableItemOptions> MakeOptions() override;
    Owned<TcxCustomGridTableItemStyles> MakeStyles() override;
    void NoteLayoutChange() override;

private:
    int FootersBestFit() const; // of those that are seen

    std::optional<TAlignment> FooterAlignmentHorz_;
    Owned<TBitmap> HeaderGlyph_;
    TAlignment HeaderGlyphAlignmentHorz_ = taLeftJustify;
    TcxAlignmentVert HeaderGlyphAlignmentVert_ = vaCenter;
    bool Hidden_ = false;
};
