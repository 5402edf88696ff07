#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "FormText.h"
#include "Icons.h"
#include "Jpeg.h"
#include "cxBlobEdit.h"
#include "cxColorComboBox.h"
#include "cxControlScrollBar.h"
#include "cxImage.h"
#include "cxImageViews.h"

#include <QImageReader>
#include <QTemporaryDir>

namespace {

QByteArray BytesOf(int width, int height, ClassOf<TGraphic> graphicClass = ClassOf<TGraphic>::Of<TBitmap>()) {
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(Qt::red);
    const auto picture = NewOwned<TPicture>();
    picture->Bitmap()->SetImage(image);
    ConvertPicture(*picture, graphicClass);
    return picture->Graphic()->SaveToBytes();
}

QByteArray WithHeader(const QByteArray& bytes, quint32 length) {
    TMemoryStream stream;
    stream.WriteValue<quint16>(1);
    stream.WriteValue<quint16>(0x100);
    stream.WriteValue<quint32>(length);
    stream.WriteBytes(bytes);
    return stream.Content();
}

TEST(PictureValues, HoldTheBytesOfAFile) {
    const QByteArray bytes = BytesOf(30, 20);
    const auto bitmap = ClassOf<TGraphic>::Of<TBitmap>(), jpeg = ClassOf<TGraphic>::Of<TJPEGImage>();
    const struct {
        TVariant Value;
        ClassOf<TGraphic> Class;
        int Width;
    } rows[] = {
        {bytes, bitmap, 30},
        {bytes, {}, 30},
        {WithHeader(bytes, bytes.size()), bitmap, 30},
        {WithHeader(bytes, bytes.size() + 1), bitmap, 0}, // that is no header
        {bytes, jpeg, 0},
        {BytesOf(30, 20, jpeg), jpeg, 30},
        {QByteArray("BM"), bitmap, 0},
        {TVariant::Null(), bitmap, 0},
        {42, bitmap, 0},
    };
    const auto picture = NewOwned<TPicture>();
    for (const auto& [value, graphicClass, width] : rows) {
        SCOPED_TRACE(&value - &rows[0].Value);
        LoadPictureFromValue(*picture, ClassOf<TGraphic>::Of<TBitmap>(), bytes);
        LoadPictureFromValue(*picture, graphicClass, value);
        EXPECT_EQ(picture->Width(), width);
        EXPECT_EQ(VarIsNull(PictureToValue(*picture)), width == 0);
    }
    LoadPictureFromValue(*picture, bitmap, WithHeader(bytes, bytes.size()));
    EXPECT_EQ(PictureToValue(*picture).ToBytes(), bytes);
}

class ImageTest : public ControlTest {
protected:
    ImageTest() {
        RegisterStandardPictures();
        RegisterClasses<TcxImage>();
        Image = Add<TcxImage>({10, 10, 114, 64}); // 100 x 50 within its frame
        Image->Properties()->OnChange = [this](QObject*) { ++Changes; };
        Form->Show();
    }
    void Choose(const QString& caption) {
        desktop.AnswerPopup({caption});
        desktop.Click(Image->Handle(), {20, 20}, mbRight);
    }
    QStringList EnabledCommands() {
        desktop.AnswerPopup({});
        desktop.Click(Image->Handle(), {20, 20}, mbRight);
        QStringList captions;
        for (const TMenuEntry& entry : desktop.Popups.back())
            if (entry.Enabled && entry.Caption != "-")
                captions << QString(entry.Caption).remove('&');
        return captions;
    }
    TcxImageViewInfo& Info() { return static_cast<TcxImageViewInfo&>(Image->EditViewInfo()); }

    TcxImage* Image = nullptr;
    int Changes = 0;
};

TEST_F(ImageTest, PlacesThePicture) {
    Image->SetEditValue(BytesOf(30, 20));
    const struct {
        bool Center, Stretch;
        TRect Rect;
    } rows[] = {{false, false, {2, 2, 32, 22}},
                {true, false, {37, 17, 67, 37}},
                {false, true, {2, 2, 77, 52}},
                {true, true, {14, 2, 89, 52}}};
    for (const auto& [center, stretch, rect] : rows) {
        Image->Properties()->SetCenter(center);
        Image->Properties()->SetStretch(stretch);
        EXPECT_EQ(Info().PictureRect(), rect) << center << stretch;
    }
    Image->SetAutoSize(true);
    EXPECT_EQ(Image->BoundsRect(), TRect::Bounds(10, 10, 34, 24));
}

TEST_F(ImageTest, HasTheValueOfWhatWasDrawnOnIt) {
    Image->SetEditValue(BytesOf(30, 20));
    Image->Picture()->Bitmap()->Canvas().FillRect({0, 0, 30, 20});
    EXPECT_EQ(Image->EditValue().ToBytes(), Image->Picture()->Graphic()->SaveToBytes());
    EXPECT_NE(Image->EditValue().ToBytes(), BytesOf(30, 20));
}

TEST_F(ImageTest, ScrollsALargePicture) {
    Image->Properties()->SetCenter(false);
    EXPECT_FALSE(Image->HScrollBar()->Visible());
    Image->SetEditValue(BytesOf(300, 40));
    EXPECT_TRUE(Image->HScrollBar()->Visible());
    const bool needsBoth = 40 > 50 - Image->HScrollBar()->Height();
    EXPECT_EQ(Image->VScrollBar()->Visible(), needsBoth);
    desktop.Click(Image->HScrollBar()->Handle(), {Image->HScrollBar()->Width() - 4, 5});
    EXPECT_EQ(Info().PictureRect().Left, 2 - 8);
    Image->HScrollBar()->OnScroll(Image->HScrollBar(), scBottom, *std::make_unique<int>(1000));
    EXPECT_EQ(Info().PictureRect().Right, Info().InnerRect.Right);
    Image->Properties()->SetStretch(true);
    EXPECT_FALSE(Image->HScrollBar()->Visible());
    EXPECT_EQ(Info().PictureRect().Left, 2);
}

TEST_F(ImageTest, TheUserCutsAndPastes) {
    auto* other = Add<TcxImage>({150, 10, 200, 60});
    other->SetFocus();
    Image->SetEditValue(BytesOf(30, 20));
    EXPECT_EQ(Changes, 0);
    Image->SetFocus();
    desktop.Key('X', ssCtrl);
    EXPECT_TRUE(VarIsNull(Image->EditValue()));
    EXPECT_TRUE(Image->Modified());
    EXPECT_EQ(Changes, 1);
    desktop.Key(VK_INSERT, ssShift);
    EXPECT_EQ(Image->Picture()->Width(), 30);
    desktop.Key('X', ssCtrl);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Image->Picture()->Width(), 30); // as it was

    Image->Properties()->SetReadOnly(true);
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(Image->Picture()->Width(), 30);
    other->SetFocus();
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(other->Picture()->Width(), 30);
}

TEST_F(ImageTest, GivesBackWhatAProgramHasDrawn) {
    const std::function<void()> removals[] = {[&] { desktop.Key('X', ssCtrl); }, [&] { Choose("Delete"); },
                                              [&] { desktop.Key(VK_F2); }};
    Image->Properties()->ClearKey = {VK_F2, {}};
    Image->SetEditValue(BytesOf(30, 20));
    Image->SetFocus();
    for (const auto& remove : removals) {
        SCOPED_TRACE(&remove - &removals[0]);
        Image->Picture()->Bitmap()->Canvas().Brush.SetColor(TColor(int(&remove - &removals[0])));
        Image->Picture()->Bitmap()->Canvas().FillRect({0, 0, 30, 20});
        const QByteArray drawn = Image->EditValue().ToBytes();
        remove();
        EXPECT_TRUE(VarIsNull(Image->EditValue()));
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Image->EditValue().ToBytes(), drawn);
    }
}

TEST_F(ImageTest, GivesBackAPhotographThatNoValueCouldHold) {
    const auto photograph = NewOwned<TJPEGImage>();
    photograph->LoadFromBytes(BytesOf(30, 20, ClassOf<TGraphic>::Of<TJPEGImage>()));
    Image->Picture()->SetGraphic(photograph.get());
    Image->SetFocus();
    for (int i = 0; i < 2; ++i) {
        desktop.Key('X', ssCtrl);
        EXPECT_TRUE(VarIsNull(Image->EditValue()));
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Image->EditValue().ToBytes(), photograph->SaveToBytes());
    }
}

TEST_F(ImageTest, OffersWhatIsPossible) {
    EXPECT_EQ(EnabledCommands(), QStringList({"Load..."}));
    Image->SetEditValue(BytesOf(30, 20));
    Choose("Copy");
    EXPECT_EQ(EnabledCommands(), QStringList({"Cut", "Copy", "Paste", "Delete", "Load...", "Save As..."}));
    Image->Properties()->SetReadOnly(true);
    EXPECT_EQ(EnabledCommands(), QStringList({"Copy", "Save As..."}));
    Image->Properties()->SetReadOnly(false);
    Image->Properties()->SetGraphicClass(ClassOf<TGraphic>::Of<TIcon>());
    EXPECT_EQ(EnabledCommands(), QStringList({"Delete", "Load...", "Save As..."}));

    Image->Properties()->PopupMenuLayout()->MenuItems = pmiDelete | pmiCustom;
    Image->Properties()->PopupMenuLayout()->CustomMenuItemCaption = "&Turn";
    EXPECT_EQ(EnabledCommands(), QStringList({"Delete", "Turn"}));
    int turned = 0;
    Image->Properties()->OnCustomClick = [&](QObject*) { ++turned; };
    Choose("Turn");
    EXPECT_EQ(turned, 1);
}

// What a value can't hold would be lost from view.
TEST_F(ImageTest, TurnsFilesIntoWhatItsValuesHold) {
    const auto jpeg = ClassOf<TGraphic>::Of<TJPEGImage>(), icon = ClassOf<TGraphic>::Of<TIcon>();
    const QTemporaryDir folder;
    const QString photograph = folder.filePath("a.jpg");
    QImage(30, 20, QImage::Format_RGB32).save(photograph);
    for (const ClassOf<TGraphic> graphicClass :
         {ClassOf<TGraphic>(), jpeg, ClassOf<TGraphic>::Of<TBitmap>()}) {
        Image->Properties()->SetGraphicClass(graphicClass);
        Image->SetEditValue(TVariant::Null());
        desktop.AnswerFile({photograph});
        Choose("Load...");
        Image->SetEditValue(TVariant(Image->EditValue()));
        EXPECT_EQ(Image->Picture()->Width(), 30);
    }
    Image->Properties()->SetGraphicClass(icon);
    desktop.AnswerFile({photograph});
    desktop.Answer(IDOK);
    Choose("Load...");
    EXPECT_EQ(Image->Picture()->Width(), 30); // the old one
    EXPECT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.FileDialogs.back().Filter, "Icons (*.ico)|*.ico");
}

TEST_F(ImageTest, SavesFilesAsTheirNamesSay) {
    const QTemporaryDir folder;
    Image->SetEditValue(BytesOf(30, 20));
    for (const QString extension : {"bmp", "png", "jpeg"}) {
        const QString name = folder.filePath("picture." + extension);
        desktop.AnswerFile({name});
        Choose("Save As...");
        EXPECT_TRUE(desktop.FileDialogs.back().OverwritePrompt);
        EXPECT_EQ(QImageReader::imageFormat(name), extension.toLatin1());
    }
}

TEST_F(ImageTest, AHandlerMayChangeTheNewPicture) {
    Image->SetEditValue(BytesOf(30, 20));
    Image->Properties()->ImmediatePost = true;
    int asked = 0;
    Image->Properties()->OnAssignPicture = [&](QObject*, TPicture* picture) {
        ++asked;
        Image->SetEditValue(TVariant::Null()); // not now
        picture->Bitmap()->SetSize(7, 5);
    };
    Image->SetFocus();
    desktop.ClipboardContent.Image = QImage(10, 10, QImage::Format_RGB32);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(Image->Picture()->Width(), 7);
}

TEST_F(ImageTest, FormsKeepThatThereIsNoClass) {
    Image->SetName("Image");
    Image->SetEditValue(BytesOf(30, 20));
    for (const char* name : {"", "TJPEGImage", "TIcon"}) {
        Image->Properties()->SetGraphicClassName(name);
        Image->Properties()->SetGraphicClassName("TButton"); // is none
        const Owned<TForm> copy = NewOwned<TForm>(nullptr);
        ReadFormText(WriteFormText(Form.get()), copy.get());
        const auto* read = qobject_cast<TcxImage*>(copy->FindComponent("Image"));
        ASSERT_TRUE(read);
        EXPECT_EQ(read->Properties()->GraphicClassName(), name);
        EXPECT_EQ(read->Picture()->Width(), 30);
    }
}

TEST_F(ImageTest, CellsKeepTheirPictures) {
    const auto properties = NewOwned<TcxImageProperties>(nullptr);
    const auto style = NewOwned<TcxEditStyle>(nullptr);
    TcxScreenCanvas canvas;
    const auto data = properties->NewViewData(*style, /*isInplace*/ true);
    const TVariant value = BytesOf(30, 20);
    const auto decoded = properties->PictureOf(value);
    EXPECT_EQ(properties->PictureOf(BytesOf(30, 20)), decoded);
    EXPECT_EQ(data->MeasureEdit(canvas, value), TSize(30, 20));
    EXPECT_EQ(data->MeasureEdit(canvas, TVariant::Null()).Height, 15);
    properties->SetStretch(true);
    EXPECT_EQ(data->MeasureEdit(canvas, value, {.Width = 60}), TSize(60, 40));
    properties->SetCaption("none");
    EXPECT_EQ(data->MeasureEdit(canvas, TVariant::Null()), canvas.MeasureText("none"));
    properties->SetGraphicClass(ClassOf<TGraphic>::Of<TJPEGImage>());
    EXPECT_TRUE(properties->PictureOf(value)->Empty());
}

TEST_F(ImageTest, AndItsLikeMayDieInTheirEvents) {
    FreeInEachEvent<TcxImage>();
    FreeInEachEvent<TcxCustomBlobEdit>();
    FreeInEachEvent<TcxColorComboBox>(
        [](TcxColorComboBox& combo) { combo.Properties()->SetPrepareInfo({}); });
}

} // namespace
