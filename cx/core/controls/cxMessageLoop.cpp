#include "cxMessageLoop.h"

void RunMessageLoop(const std::function<bool()>& condition,
                    const std::function<TcxLoopStep(const TQueuedMessage&)>& look) {
    TQueuedMessage message;
    while (condition() && GetMessage(message)) {
        const TcxLoopStep step = look ? look(message) : TcxLoopStep::Dispatch;
        if (step == TcxLoopStep::Dispatch || step == TcxLoopStep::DispatchAndEnd)
            DispatchMessage(message);
        if (step == TcxLoopStep::DispatchAndEnd || step == TcxLoopStep::DropAndEnd)
            return;
    }
}
