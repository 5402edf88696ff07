#pragma once

#include "FloatingObjects.h"
#include "ImageCache.h"

class TAttributeList;
class TFormControlObj;
class TProperties;

// A picture in a document: in a line, at a margin, or that of a form's control.
class TImageObj final : public TFloatingObj {
public:
    TImageObj(TSectionList& document, int position, const TAttributeList& attributes);
    TImageObj(TSectionList& document, const QString& url); // for backgrounds and markers
    ~TImageObj() override;

    void ApplyStyle(const TProperties& style);

    const QString& Url() const; // as the page has it; complete when the picture has been asked for

    int BorderWidth() const override; // that of a link
    void SizeObject(const TFontObj& run, int availWidth, int availHeight) override;
    void Draw(const TPaintSpace& space, const TFontObj& run) override;
    void NotePlace(int docPos) override;

    // Without a run, for backgrounds and markers.
    bool Load(); // false when there is no picture, or not yet
    bool Broken() const;
    TSize PictureSize() const;
    QImage Picture() const; // the frame to show, with its transparency

    bool IsMap() const;
    const TMapItem* Map() const; // of USEMAP, when the document has it

    enum class THover { None, Over, Pressed };
    void SetHover(THover hover);

    // Of a GIF with several frames
    void ForgetPlaceIn(const TRect& area);  // that is painted again
    bool IsSeenIn(const TRect& area) const; // by the last painting
    void RestartAnimation();
    void StepAnimation(); // when its time has come

    TFormControlObj* FormControl = nullptr; // whose picture this is
    TPoint LastPoint;                       // where the mouse was last on the picture

private:
    struct TData;
    std::unique_ptr<TData> Data_;
};
