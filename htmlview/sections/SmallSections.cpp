#include "SmallSections.h"

#include "DocumentRoot.h"
#include "HtmlColors.h"

THorzLine::THorzLine(TBuildContext& context, const TAttributeList& attributes)
    : TSectionBase(context.Document) {
    TProperties& style = context.Styles.Top();
    const auto sideOf = [this](const QString& name) {
        const TAlignCode code = AlignmentFromName(name);
        return code == acLeft || code == acMiddle || code == acRight ? code : Alignment_;
    };
    Alignment_ = sideOf(attributes.ValueOf(SymAlign));
    if (const TAttribute* width = attributes.Find(SymWidth); width && width->Number > 0) {
        if (!width->IsPercent())
            style.AssignIfUnset(spWidth, std::min(width->Number, MaxLength));
        else if (width->Number <= 100)
            style.AssignIfUnset(spWidth, QString::number(width->Number) + QLatin1Char('%'));
    }
    if (const TAttribute* size = attributes.Find(SymSize); size && size->Number >= 1 && size->Number <= 20)
        Thickness_ = size->Number;
    if (const auto color = ColorFromString(attributes.ValueOf(SymColor), false))
        style.AssignIfUnset(spColor, int(*color));
    NoShade_ = attributes.Find(SymNoShade) != nullptr;

    style.AssignIfUnset(spHeight, Thickness_);
    Color_ = style.GetAssignedColor();
    if (style.IsSet(spTextAlign))
        Alignment_ = sideOf(style.TextAlign());
}

TExtent THorzLine::Layout(const TLayoutSpace& space, int& charPos) {
    FirstPos = charPos;
    const int left = std::max(space.X, space.Indents.LeftEdgeAt(space.Y, Thickness_));
    const int right = std::min(space.X + space.Width, space.Indents.RightEdgeAt(space.Y, Thickness_));
    Left_ = left + space.Shift;
    Width_ = std::max(0, right - left);
    OuterTop = ContentTop = HitTop = space.Y;
    Height = Thickness_;
    OuterBottom = HitBottom = space.Y + Height;
    return {Height, Width_};
}

void THorzLine::Paint(const TPaintSpace& space) {
    TCanvas& canvas = space.Canvas;
    const TRect box =
        TRect::Bounds(Left_, OuterTop, Width_, Thickness_).Moved(space.Origin.X, space.Origin.Y);
    if (Color_ != TransparentColor) {
        canvas.Brush.SetColor(Color_);
        canvas.FillRect(box);
        return;
    }
    const bool onWhite = ColorToRGB(Document.DocumentColor()) == clWhite;
    const auto draw = [&](TColor color, TPoint from, TPoint corner, TPoint to) {
        canvas.Pen = {.Color = NoShade_ ? clBlack : color};
        canvas.MoveTo(from.X, from.Y);
        canvas.LineTo(corner.X, corner.Y);
        canvas.LineTo(to.X, to.Y);
    };
    const int right = box.Right - 1;
    const int bottom = box.Bottom - 1;
    draw(onWhite ? clSilver : clBtnHighlight, {right, box.Top}, {right, bottom}, {box.Left, bottom});
    draw(clBtnShadow, {box.Left, bottom}, box.TopLeft(), {box.Right, box.Top});
}

void THorzLine::CopySelection(QString& buffer) const {
    buffer += QLatin1String("\r\n");
}
