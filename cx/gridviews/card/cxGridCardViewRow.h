#pragma once

#include "cxGridTableItem.h"

class TcxGridCardView;

namespace cxGridCardTypes {
Q_NAMESPACE

enum TcxGridCardViewRowKind { rkData, rkCaption };
Q_ENUM_NS(TcxGridCardViewRowKind)
enum TcxGridCardViewLayoutDirection { ldHorizontal, ldVertical };
Q_ENUM_NS(TcxGridCardViewLayoutDirection)
} // namespace cxGridCardTypes
using namespace cxGridCardTypes;

class TcxGridCardViewRowOptions : public TcxCustomGridTableItemOptions {
    Q_OBJECT
    Q_PROPERTY(bool ShowCaption READ ShowCaption WRITE SetShowCaption)

public:
    void Assign(const TPersistent* source) override;

    bool ShowCaption() const { return ShowCaption_; }
    void SetShowCaption(bool show);

private:
    bool ShowCaption_ = true;
};

class TcxGridCardViewRowStyles : public TcxCustomGridTableItemStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TcxStyle* CaptionRow READ CaptionRow WRITE SetCaptionRow)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetCaptionStyle MEMBER OnGetCaptionStyle)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetCaptionRowStyle MEMBER OnGetCaptionRowStyle)

public:
    enum { isCaptionRow = 1, isCaption };

    void Assign(const TPersistent* source) override;

    TcxStyle* Caption() const { return StyleAtIndex(isCaption); }
    void SetCaption(TcxStyle* style) { SetStyleAtIndex(isCaption, style); }
    TcxStyle* CaptionRow() const { return StyleAtIndex(isCaptionRow); }
    void SetCaptionRow(TcxStyle* style) { SetStyleAtIndex(isCaptionRow, style); }

    // These run the events of the row and the view: afterwards both may have gone.
    TcxViewParams CaptionParams(const TcxCustomGridRecord& record) const;
    TcxViewParams CaptionRowParams(const TcxCustomGridRecord& record) const;

    TcxGridGetCellStyleEvent OnGetCaptionStyle, OnGetCaptionRowStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;
};

// An item of a card view: a line in each card, with a caption and the value beside it. A row of the kind
// rkCaption looks like a title, and can't be edited.
class TcxGridCardViewRow : public TcxCustomGridTableItem {
    Q_OBJECT
    Q_PROPERTY(
        ControlTypes::TAlignment CaptionAlignmentHorz READ HeaderAlignmentHorz WRITE SetHeaderAlignmentHorz)
    Q_PROPERTY(cxGraphics::TcxAlignmentVert CaptionAlignmentVert READ HeaderAlignmentVert WRITE
                   SetHeaderAlignmentVert)
    Q_PROPERTY(cxGridCardTypes::TcxGridCardViewRowKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(TcxGridCardViewRowOptions* Options READ Options WRITE SetOptions)
    Q_PROPERTY(DataTypes::TcxDataSortOrder SortOrder READ SortOrder WRITE SetSortOrder)
    Q_PROPERTY(TcxGridCardViewRowStyles* Styles READ Styles WRITE SetStyles)

public:
    Q_INVOKABLE TcxGridCardViewRow() = default;
    void Create(TComponent* owner) override;
    void Assign(const TPersistent* source) override;

    TcxGridCardView* GridView() const;
    TcxGridCardViewRowOptions* Options() const {
        return static_cast<TcxGridCardViewRowOptions*>(TcxCustomGridTableItem::Options());
    }
    TcxGridCardViewRowStyles* Styles() const {
        return static_cast<TcxGridCardViewRowStyles*>(TcxCustomGridTableItem::Styles());
    }

    TcxGridCardViewRowKind Kind() const { return Kind_; }
    void SetKind(TcxGridCardViewRowKind kind);
    QString CaptionText() const; // as cards show it

    bool FocusingAllowed() const override;

    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;

protected:
    Owned<TcxCustomGridTableItemOptions> MakeOptions() override;
    Owned<TcxCustomGridTableItemStyles> MakeStyles() override;

private:
    TcxGridCardViewRowKind Kind_ = rkData;
};
