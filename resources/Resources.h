#pragma once

// Makes the files built into the program readable, under
//   :/pictures/<name>.png   :/waves/<name>   :/forms/<class name>
void InitResources();
