#include "DocumentPanels.h"

#include "Attributes.h"
#include "DocumentRoot.h"
#include "Exceptions.h"

namespace {

constexpr TRect Unseen = TRect{-4000, -4000, -3970, -3980}; // until a painting finds its place

int SpaceOf(const TAttributeList& attributes, THtmlSymbol symbol, int otherwise) {
    const TAttribute* attribute = attributes.Find(symbol);
    return attribute ? int(std::min<qint64>(40, std::abs(qint64(attribute->Number)))) : otherwise;
}

} // namespace

TPanelObj::TPanelObj(TSectionList& document, int position, const TAttributeList& attributes)
    : TFloatingObj(position), Document_(document) {
    AltText = attributes.ValueOf(SymAlt);
    TakeAlign(attributes.ValueOf(SymAlign));
    const auto readSize = [&](THtmlSymbol symbol, int least, int& size, bool& isPercent) {
        const TAttribute* attribute = attributes.Find(symbol);
        if (!attribute || !attribute->HasNumber)
            return;
        isPercent = attribute->IsPercent();
        size = std::clamp(attribute->Number, isPercent ? 1 : least, isPercent ? 100 : MaxLength);
    };
    readSize(SymWidth, 0, SpecWidth, WidthIsPercent);
    readSize(SymHeight, 1, SpecHeight, HeightIsPercent);
    HSpaceLeft = HSpaceRight = SpaceOf(attributes, SymHSpace, Floats() ? 3 : 0);
    VSpaceTop = VSpaceBottom = SpaceOf(attributes, SymVSpace, 0);
    NaturalWidth_ = Unseen.Width();
    NaturalHeight_ = Unseen.Height();
    Document_.Panels.push_back(this);

    TWinControl* parent = Document_.Host.PaintPanel();
    if (!parent)
        return;
    Panel_ = New<ThvPanel>(parent);
    Panel_->SetBoundsRect(Unseen);
    Panel_->SetBevelOuter(bvNone);
    Panel_->SetBorderStyle(Borders::bsSingle);
    Panel_->SetColor(clWhite);
    Panel_->SetCtl3D(false);
    Panel_->SetParentFont(false);
    if (SpecWidth > 0 && !WidthIsPercent)
        Panel_->SetWidth(SpecWidth);
    const QString name = attributes.ValueOf(SymName);
    try {
        Panel_->SetName(name);
    } catch (const EComponentError&) { // not a valid name: the panel has none
    }
    Panel_->SetCaption({});
    Panel_->SetParent(parent);
    Document_.Host.PanelCreate(name, attributes.ValueOf(SymType), attributes.ValueOf(SymSrc), *Panel_);
    if (!Panel_)
        return;
    NaturalWidth_ = std::max(1, Panel_->Width());
    NaturalHeight_ = std::max(1, Panel_->Height());
}

TPanelObj::~TPanelObj() {
    Close();
    std::erase(Document_.Panels, this);
}

void TPanelObj::Close() {
    if (Panel_)
        Document_.Host.PanelDestroy(*Panel_);
    Free(Panel_);
}

void TPanelObj::SizeObject(const TFontObj&, int availWidth, int availHeight) {
    if (ObjWidth > 0 && !WidthIsPercent && !HeightIsPercent)
        return; // from now on the program may change the panel's size
    const auto share = [](int size, bool isPercent, int available) {
        return isPercent ? int(qint64(available) * size / 100) : size;
    };
    ObjWidth = share(SpecWidth, WidthIsPercent, availWidth);
    ObjHeight = share(SpecHeight, HeightIsPercent, availHeight);
    if (SpecWidth == 0 && SpecHeight == 0) {
        ObjWidth = NaturalWidth_;
        ObjHeight = NaturalHeight_;
    } else if (SpecHeight == 0) {
        ObjHeight = int(qint64(ObjWidth) * NaturalHeight_ / NaturalWidth_);
    } else if (SpecWidth == 0) {
        ObjWidth = int(qint64(ObjHeight) * NaturalWidth_ / NaturalHeight_);
    }
    if (Panel_)
        Panel_->SetBounds(Panel_->Left(), Panel_->Top(), ObjWidth, ObjHeight);
}

void TPanelObj::Draw(const TPaintSpace& space, const TFontObj&) {
    Shown = true;
    if (!Panel_)
        return;
    const TPoint place = space.Origin + TPoint{DrawnX, DrawnY};
    Panel_->SetBounds(place.X, place.Y, Panel_->Width(), Panel_->Height());
    Panel_->SetVisible(Panel_->ShowPanel);
}
