# Names the messages and enumerations of schemas, for headers that need no more of them.
BEGIN { print "#pragma once" }
/^package / { gsub(/\./, "::"); space = substr($2, 1, length($2) - 1) }
/^message / { print "namespace " space " { class " $2 "; }" }
/^enum / { print "namespace " space " { enum " $2 " : int; }" }
