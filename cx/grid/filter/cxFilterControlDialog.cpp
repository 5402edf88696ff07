#include "cxFilterControlDialog.h"

#include "cxControlRoutines.h"
#include "cxNavigatorButtons.h"
#include "cxNavigatorGlyphs.h"

namespace {

const char BuilderForm[] = R"(
object fmFilterControlDialog: TfmFilterControlDialog
  BorderIcons = [biSystemMenu]
  Color = clBtnFace
  Width = 526
  Height = 363
  Constraints.MinHeight = 165
  Constraints.MinWidth = 520
  Position = poScreenCenter
  ShowHint = True
  OnClose = FormClose
  object pnlBottom: TPanel
    Height = 38
    Align = alBottom
    BevelOuter = bvNone
    object btOpen: TcxButton
      Left = 6
      Top = 8
      Width = 74
      Height = 23
      Hint = 'Open|Opens an existing filter'
      Caption = '&Open...'
      OnClick = btOpenClick
    end
    object btSave: TcxButton
      Left = 85
      Top = 8
      Width = 76
      Height = 23
      Hint = 'Save As|Saves the active filter with a new name'
      Caption = '&Save As...'
      OnClick = btSaveClick
    end
    object pnlBottomRight: TPanel
      Width = 248
      Align = alRight
      BevelOuter = bvNone
      object btOk: TcxButton
        Left = 7
        Top = 8
        Width = 74
        Height = 23
        Caption = 'OK'
        ModalResult = 1
        OnClick = btApplyClick
      end
      object btCancel: TcxButton
        Left = 88
        Top = 8
        Width = 75
        Height = 23
        Caption = 'Cancel'
        Cancel = True
        ModalResult = 2
      end
      object btApply: TcxButton
        Left = 167
        Top = 8
        Width = 75
        Height = 23
        Caption = '&Apply'
        OnClick = btApplyClick
      end
    end
  end
  object OpenDialog: TOpenDialog
    DefaultExt = 'flt'
  end
  object SaveDialog: TSaveDialog
    DefaultExt = 'flt'
    Options = [ofOverwritePrompt, ofHideReadOnly, ofEnableSizing]
  end
end
)";

std::optional<TRect> LastBounds; // of the dialog that was closed last

} // namespace

void TfmFilterControlDialog::Create(const TcxFilterBuilderSettings& settings) {
    Create(BuilderForm);
    Icon()->Bitmap()->SetImage(NavigatorGlyphs().Image(nbFilter));
    Control_ = settings.ControlClass.New(this);
    Control_->SetAlign(alClient);
    Control_->SetParent(this);
    Control_->SetTabOrder(0);
    SetActiveControl(Control_);
    Control_->OnKeyPress = [this](QObject*, QChar& key) {
        if (key.unicode() == VK_ESCAPE)
            Close();
    };
    FollowLookAndFeel(settings.LookAndFeel);
    if (settings.Color != clDefault)
        Control_->SetColor(settings.Color);
    Control_->OnApplyFilter = settings.OnApplyFilter;
    OnShow = settings.OnShow;
    if (auto* acceptor = dynamic_cast<IcxFilterLinkAcceptor*>(Control_))
        acceptor->AcceptLink(settings.Link);

    static constexpr TcxResourceString openTitle{u"Open an existing filter"};
    static constexpr TcxResourceString saveTitle{u"Save the active filter to file"};
    static constexpr TcxResourceString filter{u"Filters (*.flt)|*.flt"};
    OpenDialog->Title = ResolveResourceString(openTitle);
    SaveDialog->Title = ResolveResourceString(saveTitle);
    OpenDialog->Filter = SaveDialog->Filter = ResolveResourceString(filter);
    OpenDialog->InitialDir = SaveDialog->InitialDir = settings.InitialDir;
    SetFileName(QStringLiteral("untitled.flt"));
    Place();
}

// Where the last one was, but on the screen.
void TfmFilterControlDialog::Place() {
    if (!LastBounds)
        return;
    SetPosition(poDesigned);
    const TRect area = GetMonitorWorkArea(LastBounds->TopLeft());
    const int width = std::min(LastBounds->Width(), area.Width());
    const int height = std::min(LastBounds->Height(), area.Height());
    SetBounds(std::clamp(LastBounds->Left, area.Left, area.Right - width),
              std::clamp(LastBounds->Top, area.Top, area.Bottom - height), width, height);
}

void TfmFilterControlDialog::FormClose(QObject*, TCloseAction&) {
    LastBounds = BoundsRect();
}

// Files

void TfmFilterControlDialog::SetFileName(const QString& fileName) {
    static constexpr TcxResourceString caption{u"Filter builder"};
    SaveDialog->FileName = fileName;
    SetText(QStringLiteral("%1 - [%2]").arg(ResolveResourceString(caption), fileName));
}

void TfmFilterControlDialog::btOpenClick(QObject*) {
    OpenDialog->FileName.clear();
    if (!OpenDialog->Execute())
        return;
    Control_->LoadFromFile(OpenDialog->FileName);
    SetFileName(OpenDialog->FileName);
}

void TfmFilterControlDialog::btSaveClick(QObject*) {
    if (!SaveDialog->Execute())
        return;
    Control_->SaveToFile(SaveDialog->FileName);
    SetFileName(SaveDialog->FileName);
}

bool ShowFilterBuilderDialog(const TcxFilterBuilderSettings& settings) {
    const QPointer<TfmFilterControlDialog> dialog = New<TfmFilterControlDialog>(settings);
    bool accepted = false;
    InAnyCase([&] { accepted = dialog->ShowModal() == mrOk; }, [&] { Free(dialog.data()); });
    return accepted;
}
