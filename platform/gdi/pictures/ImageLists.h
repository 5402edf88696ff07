#pragma once

#include "Bitmap.h"

class TCustomImageList;

// Tells its owner of each change of an image list. Either of the two may be freed first.
class TChangeLink {
public:
    TChangeLink() = default;
    ~TChangeLink() { SetList(nullptr); }
    TChangeLink(const TChangeLink&) = delete;
    TChangeLink& operator=(const TChangeLink&) = delete;

    TCustomImageList* List() const { return List_; } // null after it has been freed
    void SetList(TCustomImageList* list);

    TEvent<> OnChange;

private:
    friend class TCustomImageList;

    TCustomImageList* List_ = nullptr;
};

// Pictures of one size, each with its transparent pixels. It is no component: the image list that stands on a
// form derives from this class and from TComponent.
class TCustomImageList {
public:
    explicit TCustomImageList(int width = 16, int height = 16);
    virtual ~TCustomImageList();
    TCustomImageList(const TCustomImageList&) = delete;
    TCustomImageList& operator=(const TCustomImageList&) = delete;

    int Width() const { return Width_; }
    int Height() const { return Height_; }
    void SetSize(int width, int height); // empties the list
    int Count() const { return int(Images_.size()); }

    // A bitmap may hold several images side by side. These answer the index of the first.
    int Add(const TBitmap& bitmap);
    int AddMasked(const TBitmap& bitmap, TColor maskColor); // clDefault: the colour of the bottom-left pixel
    void ReplaceMasked(int index, const TBitmap& bitmap, TColor maskColor);
    void Clear();
    const QImage& Image(int index) const;

    // Draws nothing for an index outside of the list. A disabled image is greyed: raised in system colours.
    void Draw(TCanvas& canvas, int x, int y, int index, bool enabled = true) const;

private:
    friend class TChangeLink;

    std::vector<QImage> Split(const QImage& image) const;
    int Append(const QImage& image);
    void CheckIndex(int index) const;
    void Change();

    int Width_;
    int Height_;
    std::vector<QImage> Images_;
    std::shared_ptr<std::vector<TChangeLink*>> Links_; // outlives a list that an OnChange frees
};
