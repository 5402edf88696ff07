#pragma once

// What the program and its tests do once, between InitVcl and the first form: the resources, the version, the
// classes that forms name, and the help.
void InitApp();

// All windows of the program but the splash. The first is the main window.
void CreateForms();
