#pragma once

#include "cxGridBandRows.h"
#include "cxGridHitTest.h"
#include "cxGridStyles.h"
#include "cxStoredObject.h"

#include "Collections.h"
#include "Controls.h"
#include "UsableSize.h"
#include "cxGraphics.h"

class TcxGridBand;
class TcxGridBandedTableView;

using TcxGridBandGetHeaderStyle = TEvent<TcxGridBandedTableView*, TcxGridBand*, TcxStyle*&>;

namespace cxGridBands {
Q_NAMESPACE

enum TcxGridBandFixedKind { fkNone, fkLeft, fkRight }; // at which edge it stays while the others scroll
Q_ENUM_NS(TcxGridBandFixedKind)
} // namespace cxGridBands
using namespace cxGridBands;

// What the user may do with one band.
class TcxGridBandOptions : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(bool HoldOwnColumnsOnly MEMBER HoldOwnColumnsOnly)
    Q_PROPERTY(bool Moving MEMBER Moving)
    Q_PROPERTY(bool Sizing MEMBER Sizing)

public:
    void Assign(const TPersistent* source) override;

    bool HoldOwnColumnsOnly = false; // none comes from another band, and none leaves
    bool Moving = true;
    bool Sizing = true;
};

class TcxGridBandStyles : public TcxCustomGridStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* Background READ Background WRITE SetBackground)
    Q_PROPERTY(TcxStyle* Content READ Content WRITE SetContent)
    Q_PROPERTY(TcxStyle* Header READ Header WRITE SetHeader)
    Q_PROPERTY(TcxGridBandGetHeaderStyle OnGetHeaderStyle MEMBER OnGetHeaderStyle)

public:
    enum { bsBackground, bsContent, bsHeader };

    void Assign(const TPersistent* source) override;
    TcxCustomGridView* OwnerGridView() const override;

    TcxStyle* Background() const { return StyleAtIndex(bsBackground); }
    void SetBackground(TcxStyle* style) { SetStyleAtIndex(bsBackground, style); }
    TcxStyle* Content() const { return StyleAtIndex(bsContent); }
    void SetContent(TcxStyle* style) { SetStyleAtIndex(bsContent, style); }
    TcxStyle* Header() const { return StyleAtIndex(bsHeader); }
    void SetHeader(TcxStyle* style) { SetStyleAtIndex(bsHeader, style); }

    // These run the events: afterwards the view may have gone. Record and column may be none.
    TcxViewParams BackgroundParams() const { return GatherStyleAttributes(bsBackground); }
    TcxViewParams ContentParams(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item) const;
    TcxViewParams HeaderParams() const;

    TcxGridBandGetHeaderStyle OnGetHeaderStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;

private:
    TcxGridBand* Band() const;
};

// A group of columns below one header. They stand in rows, and each may be several lines high.
class TcxGridBand : public TCollectionItem, public IcxStoredObject {
    Q_OBJECT
    Q_PROPERTY(
        ControlTypes::TAlignment Alignment READ HeaderAlignmentHorz WRITE SetHeaderAlignmentHorz STORED false)
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(cxGridBands::TcxGridBandFixedKind FixedKind READ FixedKind WRITE SetFixedKind)
    Q_PROPERTY(
        ControlTypes::TAlignment HeaderAlignmentHorz READ HeaderAlignmentHorz WRITE SetHeaderAlignmentHorz)
    Q_PROPERTY(cxGraphics::TcxAlignmentVert HeaderAlignmentVert READ HeaderAlignmentVert WRITE
                   SetHeaderAlignmentVert)
    Q_PROPERTY(bool Hidden READ Hidden WRITE SetHidden)
    Q_PROPERTY(TcxGridBandOptions* Options READ Options WRITE SetOptions)
    Q_PROPERTY(TcxGridBandStyles* Styles READ Styles WRITE SetStyles)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(TNotifyEvent StylesEvents MEMBER StylesEvents)
    Q_PROPERTY(TNotifyEvent OnHeaderClick MEMBER OnHeaderClick)

public:
    Q_INVOKABLE TcxGridBand() = default;
    void Create(TCollection* bands) override;
    void Assign(const TPersistent* source) override;

    TcxGridBandedTableView* GridView() const; // null: it is being freed
    TcxGridBandOptions* Options() const { return Options_.get(); }
    void SetOptions(const TcxGridBandOptions* options) { Options_->Assign(options); }
    TcxGridBandStyles* Styles() const { return Styles_.get(); }
    void SetStyles(const TcxGridBandStyles* styles) { Styles_->Assign(styles); }

    // Its columns. They join and leave it by their Position.
    const TcxGridBandRows& Rows() const { return Rows_; }
    std::vector<TcxGridBandedColumn*> Columns() const;
    void MoveColumn(TcxGridBandedColumn* column, TcxGridBandRows::TPlace place, bool toNewRow = false);

    QString Caption() const { return Caption_; }
    void SetCaption(const QString& caption) { Change(Caption_, caption); }
    TcxGridBandFixedKind FixedKind() const { return FixedKind_; }
    void SetFixedKind(TcxGridBandFixedKind kind) { Change(FixedKind_, kind); }
    TAlignment HeaderAlignmentHorz() const { return HeaderAlignmentHorz_; }
    void SetHeaderAlignmentHorz(TAlignment alignment) { Change(HeaderAlignmentHorz_, alignment); }
    TcxAlignmentVert HeaderAlignmentVert() const { return HeaderAlignmentVert_; }
    void SetHeaderAlignmentVert(TcxAlignmentVert alignment) { Change(HeaderAlignmentVert_, alignment); }
    bool Hidden() const { return Hidden_; } // the customization form doesn't offer it
    void SetHidden(bool hidden) { Change(Hidden_, hidden); }
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible);
    int VisibleIndex() const; // among the bands that are shown; -1: it isn't
    int Width() const { return Width_; }
    void SetWidth(int width) { Change(Width_, UsableSize(width)); } // 0: as its columns need it
    void SetWidthWhileSizing(int width);                            // by the user
    void ApplyBestFit(); // fits the columns to what they show, and the band to them

    // What the user may do
    bool CanHide() const; // another one is visible
    bool MovingAllowed() const;
    bool SizingAllowed() const;

    // Its settings in a stored layout
    QString StoredObjectName() const override;
    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;

    TNotifyEvent StylesEvents; // forms can name it; it is never called
    TNotifyEvent OnHeaderClick;

protected:
    void Destroy() override;

private:
    friend class TcxGridBandedColumnPosition;
    friend class TcxGridBandedTableView;

    void ArrangeAsWanted(); // by a form or a stored layout

    template <class T>
    void Change(T& field, const std::type_identity_t<T>& value) {
        if (std::exchange(field, value) != value)
            Changed();
    }

    QString Caption_;
    TcxGridBandFixedKind FixedKind_ = fkNone;
    TAlignment HeaderAlignmentHorz_ = taCenter;
    TcxAlignmentVert HeaderAlignmentVert_ = vaCenter;
    bool Hidden_ = false;
    bool Visible_ = true;
    int Width_ = 0;
    TcxGridBandRows Rows_;
    Owned<TcxGridBandOptions> Options_;
    Owned<TcxGridBandStyles> Styles_;
};

inline TcxGridBand* BandOf(const TcxGridHitTest& hit) {
    return static_cast<TcxGridBand*>(hit.Band.data());
}

// The bands of a view.
class TcxGridBands : public TOwnedCollection, public IcxStoredObject {
    Q_OBJECT

public:
    using TOwnedCollection::Create;
    void Create(TcxGridBandedTableView* view);

    TcxGridBandedTableView* GridView() const { return View_; }
    TcxGridBand* Add() { return static_cast<TcxGridBand*>(TOwnedCollection::Add()); }
    TcxGridBand* BandAt(int index) const { return static_cast<TcxGridBand*>(Items(index)); }
    TcxGridBand* FindBand(int index) const; // null: there is none
    std::vector<TcxGridBand*> All() const;
    std::vector<TcxGridBand*> Visible() const; // from left to right
    // Where the bands of a kind begin and end among them.
    std::pair<int, int> VisibleRange(TcxGridBandFixedKind kind) const;

    // In a stored layout
    QString StoredObjectName() const override { return QStringLiteral("Bands"); }
    TVariant ReadStoredProperty(const QString&) const override { return TVariant::Null(); }
    void WriteStoredProperty(const QString&, const TVariant&) override {}
    std::vector<TcxGridBand*> ListStoredChildren() const { return All(); }
    TcxGridBand* CreateStoredChild(const QString& className); // null: not known
    void DeleteStoredChild(TcxGridBand* band) { Free(band); }

protected:
    void Update(TCollectionItem* band) override;

private:
    TcxGridBandedTableView* View_ = nullptr;
};
