#include "FormText.h"
#include "Collections.h"
#include "Colors.h"
#include "Fonts.h"
#include "Forms.h"
#include "Labels.h"
#include "ListBoxes.h"
#include "Menus.h"
#include "PageControls.h"
#include "Panels.h"
#include "Published.h"
#include "StringLists.h"
#include "Timers.h"
#include "Variant.h"

#include <QRegularExpression>

#include <gtest/gtest.h>

namespace {

int Alive = 0;
QStringList Log;

class TVehicle : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int Wheels MEMBER Wheels)

public:
    virtual void Create(QObject*) { Wheels = 4; }
    int Wheels = 0;
};

class TTruck : public TVehicle {
    Q_OBJECT
    Q_PROPERTY(int Load MEMBER Load)

public:
    int Load = 10;
};

class TStop : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString VehicleClassName READ VehicleClassName WRITE SetVehicleClassName)
    Q_PROPERTY(TVehicle* Vehicle READ Vehicle)
    Q_PROPERTY(double Length MEMBER Length)
    Q_PROPERTY(QString Town MEMBER Town)

public:
    Q_INVOKABLE TStop() = default;
    double Length = 0;
    QString Town;

    QString VehicleClassName() const { return Vehicle_ ? Vehicle_->metaObject()->className() : ""; }
    void SetVehicleClassName(const QString& name) {
        Vehicle_.reset();
        if (name == "TTruck")
            Vehicle_ = NewOwned<TTruck>(this);
        else if (name == "TVehicle")
            Vehicle_ = NewOwned<TVehicle>(this);
    }
    TVehicle* Vehicle() const { return Vehicle_.get(); }

private:
    Owned<TVehicle> Vehicle_;
};

class TGauge : public TComponent {
    Q_OBJECT
    Q_PROPERTY(int Min MEMBER Min)
    Q_PROPERTY(int Max MEMBER Max)
    Q_PROPERTY(int Position READ Position WRITE SetPosition)
    Q_PROPERTY(Colors::TColor Color MEMBER Color)
    Q_PROPERTY(TFont* Font READ Font)
    Q_PROPERTY(TStringList* Lines READ Lines)
    Q_PROPERTY(TGauge* Partner MEMBER Partner)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)
    Q_PROPERTY(TVariant Value MEMBER Value)
    Q_PROPERTY(TCollection* Stops READ Stops)

public:
    Q_INVOKABLE TGauge() { ++Alive; }
    ~TGauge() override { --Alive; }

    int Position() const { return Position_; }
    void SetPosition(int position) {
        Position_ = std::clamp(position, Min, Max);
        OnChange(this);
    }
    TFont* Font() const { return Font_.get(); }
    TStringList* Lines() const { return Lines_.get(); }
    TCollection* Stops() const { return Stops_.get(); }
    void Loaded() override {
        TComponent::Loaded();
        Log << Name() + " loaded";
    }

    int Min = 0;
    int Max = 10;
    TColor Color = clWindow;
    TGauge* Partner = nullptr;
    TNotifyEvent OnChange;
    TVariant Value;

private:
    int Position_ = 0;
    Owned<TFont> Font_{NewOwned<TFont>()};
    Owned<TStringList> Lines_{NewOwned<TStringList>()};
    Owned<TCollection> Stops_{NewOwned<TCollection>(ClassOf<TCollectionItem>::Of<TStop>())};
};

class TPanelForm : public TGauge {
    Q_OBJECT
    PUBLISHED(TGauge*, gauge);

public:
    Q_INVOKABLE void GaugeChange(QObject*) { Log << "changed"; }
    Q_INVOKABLE void Resized(int) {}
};

class TLodger : public TComponent {
    Q_OBJECT
    Q_PROPERTY(int Room MEMBER Room)

public:
    Q_INVOKABLE TLodger() = default;

    void SetParentComponent(TComponent* parent) override {
        if (!qobject_cast<TPanelForm*>(parent))
            throw Exception("Lodgers live on panel forms");
    }

    int Room = 0;
};

} // namespace

TEST(FormText, ReadsInTheOrderOfTheClass) {
    RegisterClasses<TGauge>();
    Log.clear();
    const Owned<TPanelForm> form(New<TPanelForm>(nullptr));
    ReadFormText(R"(
object panel: TPanelForm
  object gauge: TGauge
    Position = 30
    Max = 50
    Min = 20
    Color = clRed
    Font.Style = [fsBold, fsItalic]
    Font.Charset = RUSSIAN_CHARSET
    Font.Color = $00123456
    Font.Name = 'It''s'#33
    Lines = ('a' 'b c')
    Partner = other
    OnChange = GaugeChange
  end
  object other: TGauge
  end
end
)",
                 form.get());
    ASSERT_TRUE(form->gauge);
    EXPECT_EQ(form->gauge->Position(), 30);
    EXPECT_EQ(form->gauge->Color, clRed);
    EXPECT_EQ(form->gauge->Font()->Style(), fsBold | fsItalic);
    EXPECT_EQ(form->gauge->Font()->Charset(), 204);
    EXPECT_EQ(form->gauge->Font()->Color(), 0x123456);
    EXPECT_EQ(form->gauge->Font()->Name(), "It's!");
    EXPECT_EQ(form->gauge->Lines()->ToStringList(), QStringList({"a", "b c"}));
    EXPECT_EQ(form->gauge->Partner, form->FindComponent("other"));
    EXPECT_EQ(Log, QStringList({"panel loaded", "gauge loaded", "other loaded"}));
    form->gauge->SetPosition(40);
    EXPECT_EQ(Log.last(), "changed");
}

TEST(FormText, WritesWhatItReads) {
    RegisterClasses<TGauge, TTimer>();
    const QString text = R"(object panel: TPanelForm
  Tag = -3
  object gauge: TGauge
    Max = 50
    Position = 30
    Color = 1193046
    Font.Color = clNavy
    Font.Name = 'It''s'#13#10'on'#9
    Font.Style = [fsBold, fsItalic]
    Lines = (
      'a'
      ''
      'b c')
    Partner = other
    OnChange = GaugeChange
    Stops = <
      item
        Town = 'Bern'
      end
      item
        VehicleClassName = 'TTruck'
        Vehicle.Wheels = 6
        Length = 2.5
        Town = 'Wien'
      end
      item
        VehicleClassName = 'TTruck'
        Vehicle.Load = 20
      end
      item
        VehicleClassName = 'TVehicle'
      end>
  end
  object other: TGauge
  end
  object clock: TTimer
    Interval = 400
  end
end
)";
    const Owned<TPanelForm> form(New<TPanelForm>(nullptr));
    ReadFormText(text, form.get());
    EXPECT_EQ(WriteFormText(form.get()).toStdString(), text.toStdString());
}

TEST(FormText, OfADockedFormIsTheSameWhenItIsReadAndWrittenAgain) {
    const auto host = NewOwned<TForm>(nullptr), docked = NewOwned<TForm>(nullptr),
               copy = NewOwned<TForm>(nullptr);
    docked->SetParent(host.get());
    const QString text = WriteFormText(docked.get());
    ReadFormText(text, copy.get());
    EXPECT_EQ(WriteFormText(copy.get()).toStdString(), text.toStdString());
}

// Such forms come from programs for other desktops.
TEST(FormText, SkipsWhatTheDesktopDecides) {
    RegisterClasses<TListBox, TPopupMenu>();
    const Owned<TForm> form(New<TForm>(nullptr));
    ReadFormText(R"(object Form: TForm
  ImeMode = imDontCare
  object List: TListBox
    AutoSize = True
    Height = 90
    ImeMode = imDontCare
    ImeName = 'none'
  end
  object Menu: TPopupMenu
    BiDiMode = bdLeftToRight
  end
end)",
                 form.get());
    const QString written = WriteFormText(form.get());
    EXPECT_EQ(written.mid(written.indexOf("  object")), R"(  object List: TListBox
    Height = 90
    TabOrder = 0
  end
  object Menu: TPopupMenu
  end
end
)");
}

TEST(FormText, SaysWhichControlsAreReadFromTheRight) {
    RegisterClasses<TPanel, TListBox, TLabel>();
    const Owned<TForm> form(New<TForm>(nullptr));
    ReadFormText(R"(object Form: TForm
  BiDiMode = bdRightToLeft
  object Box: TPanel
    object Names: TListBox
    end
    object Numbers: TListBox
      BiDiMode = bdLeftToRight
      ParentBiDiMode = False
    end
  end
  object Total: TLabel
    Left = 50
    Width = 70
    Caption = 'ab'
  end
end)",
                 form.get());
    EXPECT_EQ(static_cast<TLabel*>(form->FindComponent("Total"))->BoundsRect(), (TRect{100, 0, 120, 20}));
    auto* box = static_cast<TPanel*>(form->FindComponent("Box"));
    const auto* names = static_cast<TListBox*>(form->FindComponent("Names"));
    const auto* numbers = static_cast<TListBox*>(form->FindComponent("Numbers"));
    EXPECT_EQ(names->BiDiMode(), bdRightToLeft);
    EXPECT_EQ(numbers->BiDiMode(), bdLeftToRight);

    const auto said = [&] {
        return WriteFormText(form.get()).split('\n').filter(QRegularExpression("BiDi|object")).join('\n');
    };
    EXPECT_EQ(said(), R"(object Form: TForm
  ParentBiDiMode = False
  BiDiMode = bdRightToLeft
  object Total: TLabel
  object Box: TPanel
    object Names: TListBox
    object Numbers: TListBox
      ParentBiDiMode = False
      BiDiMode = bdLeftToRight)");
    form->SetBiDiMode(bdLeftToRight);
    EXPECT_EQ(names->BiDiMode(), bdLeftToRight);
    box->SetBiDiMode(bdRightToLeft);
    EXPECT_EQ(names->BiDiMode(), bdRightToLeft);
    box->SetParentBiDiMode(true);
    EXPECT_EQ(names->BiDiMode(), bdLeftToRight);
}

TEST(FormText, SaysWhatAControlDoesNotTakeFromItsParent) {
    RegisterClasses<TLabel>();
    const auto form = NewOwned<TForm>(nullptr), copy = NewOwned<TForm>(nullptr);
    auto* label = New<TLabel>(form.get());
    label->SetName("label");
    label->SetParent(form.get());
    const TColor color = label->Color();
    const int height = label->Font()->Height();
    label->SetColor(color);
    label->SetParentFont(false);
    label->SetShowHint(false);
    form->SetColor(clRed);
    form->Font()->SetHeight(-30);
    form->SetShowHint(true);
    ReadFormText(WriteFormText(form.get()), copy.get());
    const auto* read = static_cast<TLabel*>(copy->FindComponent("label"));
    EXPECT_EQ(read->Color(), color);
    EXPECT_EQ(read->CurrentFont().Height(), height);
    EXPECT_FALSE(read->ShowHint());
}

TEST(FormText, GivesTheFormItsSizeWithTheMenuBar) {
    RegisterClasses<TPanel, TMainMenu, TMenuItem>();
    const std::pair<const char*, int> cases[] = {{"ClientHeight = 200", 200}, {"Height = 254", 208}};
    for (const auto& [height, clientHeight] : cases) {
        const Owned<TForm> form(New<TForm>(nullptr));
        ReadFormText(QString(R"(object Form: TForm
  %1
  Menu = Bar
  object Lower: TPanel
    Top = 180
    Width = 30
    Height = 10
    Anchors = [akLeft, akBottom]
  end
  object Bar: TMainMenu
    object Item: TMenuItem
    end
  end
end)")
                         .arg(height),
                     form.get());
        EXPECT_EQ(form->ClientHeight(), clientHeight);
        EXPECT_EQ(qobject_cast<TPanel*>(form->FindComponent("Lower"))->Top(), 180) << height;
    }
}

// Buttons that follow the edge of a panel, where the form is another than the panel was designed for. Where
// the text leaves the panel's size to the layout, they stand as they were designed.
TEST(FormText, LetsAnchorsFollowWhatTheLayoutMakesOfAPanel) {
    RegisterClasses<TPanel>();
    const std::pair<const char*, int> cases[] = {{"Width = 500", 205}, {"Height = 46", 405}};
    for (const auto& [size, left] : cases) {
        const Owned<TForm> form(New<TForm>(nullptr));
        ReadFormText(QString(R"(object Form: TForm
  ClientWidth = 300
  object Buttons: TPanel
    %1
    Align = alBottom
    object OK: TPanel
      Left = 405
      Width = 80
      Anchors = [akTop, akRight]
    end
  end
end)")
                         .arg(size),
                     form.get());
        const auto* button = qobject_cast<TPanel*>(form->FindComponent("OK"));
        EXPECT_EQ(button->Left(), left) << size;
        form->SetClientWidth(350);
        EXPECT_EQ(button->Left(), left + 50) << size;
    }
}

TEST(FormText, KeepsWhatIsAnchoredInSightWhereverItLies) {
    RegisterClasses<TPanel, TPageControl, TTabSheet>();
    const char* const texts[] = {
        R"(
  object Outer: TPanel
    Width = 500
    Align = alClient
    object Inner: TPanel
      Width = 500
      Anchors = [akLeft, akTop, akRight]
      object OK: TPanel
        Left = 405)",
        R"(
  object Pages: TPageControl
    Align = alClient
    object Shown: TTabSheet
    end
    object Hidden: TTabSheet
      object OK: TPanel
        Left = 205)",
        R"(
  object Bar: TPanel
    Align = alBottom
    Visible = False
    object Inner: TPanel
      Align = alClient
      object OK: TPanel
        Left = 205)"};
    for (const char* text : texts) {
        const Owned<TForm> form(New<TForm>(nullptr));
        ReadFormText(QString("object Form: TForm\n  ClientWidth = 300%1\n"
                             "Width = 80\nAnchors = [akTop, akRight]\nend\nend\nend\nend")
                         .arg(text),
                     form.get());
        form->Show();
        if (auto* pages = qobject_cast<TPageControl*>(form->FindComponent("Pages")))
            pages->SetActivePage(pages->Pages(1));
        if (auto* bar = qobject_cast<TPanel*>(form->FindComponent("Bar")))
            bar->SetVisible(true);
        EXPECT_EQ(qobject_cast<TPanel*>(form->FindComponent("OK"))->Left(), 205) << text;
    }
}

TEST(FormText, KeepsVariantsOfAllKinds) {
    const struct {
        TVariant Value;
        TVariant Read;
    } cases[] = {
        {TVariant::Null(), TVariant::Null()},
        {true, true},
        {"text", "text"},
        {-2.5, -2.5},
        {TVariant::Date(45417.75), 45417.75},
        {QByteArray("\xFF\xD8\0'", 4), QByteArray("\xFF\xD8\0'", 4)},
    };
    for (const auto& c : cases) {
        const Owned<TPanelForm> form(New<TPanelForm>(nullptr)), copy(New<TPanelForm>(nullptr));
        form->Value = c.Value;
        const QString text = WriteFormText(form.get());
        ReadFormText(text, copy.get());
        EXPECT_EQ(copy->Value.Kind(), c.Read.Kind()) << text.toStdString();
        EXPECT_TRUE(copy->Value == c.Read) << text.toStdString();
    }
}

TEST(FormText, HoldsNothingThatIsBeingFreed) {
    const auto form = NewOwned<TForm>(nullptr);
    for (const char* name : {"stays", "goes"}) {
        auto* list = New<TListBox>(form.get());
        list->SetName(name);
        list->SetParent(form.get());
    }
    form->Show();
    auto* goes = qobject_cast<TListBox*>(form->FindComponent("goes"));
    goes->SetFocus();
    QString text;
    goes->OnExit = [&](QObject*) { text = WriteFormText(form.get()); };
    Free(goes);
    EXPECT_TRUE(text.contains("stays"));
    EXPECT_FALSE(text.contains("goes"));
}

TEST(FormText, HasWhatOnlyStandsOnTheFormOfItsProgram) {
    const Owned<TPanelForm> form(New<TPanelForm>(nullptr));
    New<TLodger>(form.get())->Room = 5;
    EXPECT_TRUE(WriteFormText(form.get()).contains("Room = 5"));
}

TEST(FormText, LeavesOutReferencesToWhatHasNoName) {
    RegisterClasses<TGauge>();
    const Owned<TPanelForm> form(New<TPanelForm>(nullptr)), copy(New<TPanelForm>(nullptr));
    auto* gauge = New<TGauge>(form.get());
    gauge->SetName("gauge");
    for (TGauge* nameless : {New<TGauge>(form.get()), static_cast<TGauge*>(form.get())}) {
        gauge->Partner = nameless;
        ReadFormText(WriteFormText(form.get()), copy.get());
        ASSERT_TRUE(copy->gauge);
        EXPECT_EQ(copy->gauge->Partner, nullptr);
        Free(copy->gauge);
    }
}

TEST(FormText, RefusesWhatDoesNotFit) {
    RegisterClasses<TGauge>();
    const struct {
        const char* Line;
        const char* Message;
    } cases[] = {
        {"OnChange = nope", "Error reading gauge.OnChange: Method nope not found"},
        {"OnChange = Resized", "Error reading gauge.OnChange: The parameters of Resized do not fit"},
        {"Widht = 5", "Error reading gauge.Widht: Property does not exist"},
        {"Max = 'x'", "Error reading gauge.Max: Invalid property value"},
        {"Max = 3000000000", "Error reading gauge.Max: Invalid property value"},
        {"Font.Style = [fsBald]", "Error reading gauge.Font.Style: fsBald is no TFontStyle"},
        {"Partner = missing", "Error reading gauge.Partner: Component missing not found"},
        {"object part: TNone end", "Error reading part.ClassName: Class TNone not found"},
        {"Max 5", "Error in line 1 of a form: \"=\" expected"},
    };
    for (const auto& [line, message] : cases) {
        std::string error;
        try {
            const Owned<TPanelForm> form(New<TPanelForm>(nullptr));
            ReadFormText(QStringLiteral("object panel: TPanelForm object gauge: TGauge %1 end end").arg(line),
                         form.get());
        } catch (const EReadError& e) {
            error = e.what();
        }
        EXPECT_EQ(error, message);
        EXPECT_EQ(Alive, 0) << message;
    }
}

#include "FormTextTest.moc"
