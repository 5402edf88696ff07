#pragma once

#include "Canvas.h"
#include "Cursors.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "ScriptDesktop.h"
#include "WindowTree.h"

// A window in one colour that hands its messages to the test.
class TTestWindow : public IMessageHandler {
public:
    // A top-level window.
    explicit TTestWindow(const TRect& bounds, TColor color = clWhite) : Color(color) {
        TWindowParams params;
        params.Bounds = bounds;
        params.Visible = true;
        CreateWindow(Handle, params, *this);
    }
    TTestWindow(const TTestWindow& parent, const TRect& bounds, TColor color = clWhite) : Color(color) {
        TWindowParams params;
        params.Parent = parent.Handle;
        params.Bounds = bounds;
        params.Visible = true;
        CreateWindow(Handle, params, *this);
    }
    explicit TTestWindow(const TWindowParams& params, TColor color = clWhite) : Color(color) {
        CreateWindow(Handle, params, *this);
    }
    virtual ~TTestWindow() { DestroyWindow(Handle); }

    HWND Handle = NoWindow;
    TColor Color;
    std::function<bool(TMessage&)> OnMessage; // true: handled
    std::function<void(TCanvas&)> OnPaint;

    void WndProc(TMessage& message) override {
        const auto handler = OnMessage;
        if (handler && handler(message))
            return;
        if (message.Msg == WM_ERASEBKGND) {
            TCanvas canvas(*message.Context);
            canvas.Brush.SetColor(Color);
            canvas.FillRect(GetClientRect(Handle));
            message.Result = 1;
        } else if (message.Msg == WM_PAINT && OnPaint) {
            TCanvas canvas(*message.Context);
            OnPaint(canvas);
        } else {
            DefaultWindowProc(Handle, message);
        }
    }
};
