@rem Runs after an export that asks for a script to be launched afterwards. Add your studio's own steps below.
@rem   %1  the platform's "os" from Platform.sets
@rem   %2  the platform's "pv", its folder below "platforms" in the build

@echo Exported for %~1 into platforms/%~2.
