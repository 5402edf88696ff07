#pragma once

#include "../core/ControlFixture.h"
#include "FilterLink.h"
#include "cxCheckBoxProperties.h"
#include "cxCustomFilterControl.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrids.h"

// A form filled by a filter builder for names, chips and whether somebody plays.
class FilterBuilderTest : public ControlTest {
protected:
    FilterBuilderTest() {
        InitEditors();
        InitExtendedEditors();
        InitGrids();
        Link = New<TFilterLink>(Form.get());
        Link->Add<TcxTextEditProperties>(7, "Name", ValueType<TcxStringValueType>());
        Link->Add<TcxTextEditProperties>(3, "Chips", ValueType<TcxIntegerValueType>());
        Link->Add<TcxCheckBoxProperties>(5, "Plays", ValueType<TcxBooleanValueType>());
        Form->SetWidth(700);
        Builder = Add<TcxFilterControl>({0, 0, 700, 300});
        Builder->SetLinkComponent(Link);
    }
    ~FilterBuilderTest() override {
        Form.reset();
        DoneGrids();
        DoneExtendedEditors();
        DoneEditors();
    }

    void Show() {
        Form->Show();
        desktop.Process();
    }
    HWND Window() const { return Builder->Handle(); }
    TPoint Middle(const TcxFilterHitInfo& part) const {
        const TRect rect = Builder->ViewInfo().PartRect(part);
        return {(rect.Left + rect.Right) / 2, (rect.Top + rect.Bottom) / 2};
    }
    void Click(const TcxFilterHitInfo& part) { desktop.Click(Window(), Middle(part)); }
    TcxFilterRow* Row(int index) const { return Builder->Rows().at(size_t(index)); }
    TcxFilterCondition* Condition(int index) const { return Row(index)->AsCondition(); }

    QPointer<TFilterLink> Link;
    QPointer<TcxFilterControl> Builder;
};
