#pragma once

#include "cxCore.h"
#include "cxPlainStyles.h"

// The library of controls, ready for use. It is created after InitVcl and destroyed after DoneVcl.
class TControlLibrary {
public:
    TControlLibrary();
    ~TControlLibrary();
    TControlLibrary(const TControlLibrary&) = delete;
    TControlLibrary& operator=(const TControlLibrary&) = delete;

private:
    TcxPlainStyles Styles_;
    std::unique_ptr<TcxCore> Core_;
};

// What the program and its tests do once, before the first form: the resources, the version, the
// classes that forms name, and the help.
void InitApp();

// All windows of the program but the splash. The first is the main window.
void CreateForms();
