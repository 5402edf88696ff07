#include "PictureClipboard.h"

#include "Jpeg.h"
#include "ScriptDesktop.h"

#include <gtest/gtest.h>

TEST(PictureClipboard, KeepsTheKindOfPictureAndTakesImagesOfOtherPrograms) {
    RegisterStandardPictures();
    QImage image(7, 5, QImage::Format_RGB32);
    image.fill(Qt::red);
    const auto picture = NewOwned<TPicture>(), pasted = NewOwned<TPicture>();
    picture->Bitmap()->SetImage(image);
    const auto photograph = NewOwned<TJPEGImage>();
    photograph->Assign(picture->Graphic());
    picture->SetGraphic(photograph.get());

    CopyPicture(*picture);
    EXPECT_EQ(desktop.ClipboardContent.Image.size(), QSize(7, 5));
    EXPECT_TRUE(PastePicture(*pasted));
    EXPECT_TRUE(qobject_cast<TJPEGImage*>(pasted->Graphic()));
    EXPECT_EQ(pasted->Graphic()->SaveToBytes(), picture->Graphic()->SaveToBytes());

    const QByteArray unknown("TButton\0x", 9);
    desktop.ClipboardContent = {.Text = {}, .Image = image, .Picture = unknown};
    EXPECT_TRUE(PastePicture(*pasted));
    EXPECT_TRUE(qobject_cast<TBitmap*>(pasted->Graphic()));
    EXPECT_EQ(pasted->Width(), 7);

    desktop.ClipboardContent = {.Text = "7 x 5", .Image = {}, .Picture = unknown};
    EXPECT_FALSE(PastePicture(*pasted));
    EXPECT_EQ(pasted->Width(), 7);
}
