#pragma once

#include "StandardImageLists.h"
#include "cxPageControl.h"

// Shows page controls in every style, with their tabs on every side.
class TPageControlSheet : public TCustomControl {
    Q_OBJECT

public:
    enum TArrangement { OneLine, Scrolled, Rows, Turned };

    void Create(TComponent* owner) override;
    void Arrange(TArrangement arrangement);

protected:
    void Resize() override; // they share the room

private:
    TImageList* Images_ = nullptr;
    std::vector<TcxPageControl*> PageControls_;
};
