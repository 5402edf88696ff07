#include "URLSubs.h"
