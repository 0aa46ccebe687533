@echo off
rem Runs when a lab workstation starts, once the lab server is up. Parts that are not built are passed over.

sc create OrvexWorkstation binPath= C:\Lab\labservice.exe
sc start OrvexWorkstation

