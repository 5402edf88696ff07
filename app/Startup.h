#pragma once

// What the program and its tests do once, between InitVcl and the first form: the resources, the version, the
// classes that forms name, and the help.
void InitApp();
